#pragma once

namespace engine {
class Scene;
}

/// A scene may hold several variants of an object, for different screens.
namespace game {

/// Leaves the one of each group that suits the screen best, if there is any.
void RemoveUnsuitableObjects(engine::Scene& scene);
/// Switches on those that ask for it.
void ActivateSuitableObjects(engine::Scene& scene);

}  // namespace game
