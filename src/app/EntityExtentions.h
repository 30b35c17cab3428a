#pragma once

#include "ecs/Entity.h"

/// What disappears can leave a notice: an entity of the Cleanup context with copies of the components that it knows. It
/// lives for one frame, so that systems and views can still react.
namespace game {

void DestroyAndNotifyCleanup(ecs::Entity& entity);

/// Does nothing when the entity doesn't have the component.
void RemoveComponentAndNotifyCleanup(ecs::Entity& entity, const ecs::ComponentType& component);

}  // namespace game
