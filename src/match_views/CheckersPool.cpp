/*
 * Keeps released checkers as switched-off children of a container, and copies the template only
 * when none is waiting.
 */
#include "match_views/CheckersPool.h"

#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass CheckersPool::type = engine::Describe<CheckersPool>(
    "CheckersPool", {{"template", &CheckersPool::_template}, {"container", &CheckersPool::_poolContainer}});

engine::SceneObject& CheckersPool::CreateSceneObject() {
    // The container's first child always stays.
    if (!_poolContainer || _poolContainer->childCount() < 2) return _template->Copy(nullptr);
    // Index 1 is the first one that may leave; taking it out moves the next into its place.
    engine::SceneObject& object = *_poolContainer->Child(1);
    object.parent(nullptr, true);
    return object;
}

// Resets the scale, so that the next user doesn't inherit it.
void CheckersPool::ReleaseSceneObject(engine::SceneObject& object) {
    object.SetActive(false);
    object.transform().localScale({1, 1, 1});
    if (_poolContainer) object.parent(_poolContainer.get(), true);
}

}  // namespace game
