/*
 * Reuses scene objects: ReleaseSceneObject parks them, switched off, in the container, and
 * CreateSceneObject takes the container's second child, or copies the template if there are fewer
 * than two.
 */
#include "util/GoPooler.h"

#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass GoPooler::type = engine::Describe<GoPooler>(
    "GoPooler", {{"template", &GoPooler::_template}, {"container", &GoPooler::_poolContainer}});

engine::SceneObject& GoPooler::CreateSceneObject() {
    // The container's first child always stays.
    if (!_poolContainer || _poolContainer->childCount() < 2) return _template->Copy(nullptr);
    engine::SceneObject& object = *_poolContainer->Child(1);
    object.parent(nullptr, true);
    return object;
}

void GoPooler::ReleaseSceneObject(engine::SceneObject& object) {
    object.SetActive(false);
    // Without a container the object is only switched off and not kept for reuse.
    if (_poolContainer) object.parent(_poolContainer.get(), true);
}

}  // namespace game
