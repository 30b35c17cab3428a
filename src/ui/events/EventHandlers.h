#pragma once

namespace engine {
class SceneObject;
}

/// Systems tell views through listeners: a view that is an IEventInjectable adds its own to the EventHandlers context.
namespace game {

/// Lets every view on the object and below it register. Its listeners end with the object.
void InjectEventHandlers(engine::SceneObject& object);
/// Ends them before the object does.
void RemoveEventHandlers(engine::SceneObject& object);

}  // namespace game
