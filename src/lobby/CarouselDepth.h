#pragma once

#include "engine/scene/SceneObject.h"

namespace game {

/// Makes the boards smaller and moves them closer together, the farther they are from the middle. Only the one there
/// has the key to play.
class CarouselDepth final : public engine::Component, public engine::LateFrameHook {
public:
    static const engine::ComponentClass type;

    /// How far the others have stepped aside from the board in the middle.
    float room = 0;

    void OnLateFrame() override;

private:
    engine::Ref<engine::SceneObject> _row;
    /// From one place to the next before anything is made smaller.
    float _spacing = 406;
};

}  // namespace game
