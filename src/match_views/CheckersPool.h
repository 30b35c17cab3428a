#pragma once

#include "engine/scene/SceneObject.h"

namespace game {

/// Hands out checkers: copies of a template, and those given back first.
class CheckersPool final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// At the top of the scene, switched off if it comes from the pool.
    engine::SceneObject& CreateSceneObject();
    void ReleaseSceneObject(engine::SceneObject& object);

private:
    engine::Ref<engine::SceneObject> _template, _poolContainer;
};

}  // namespace game
