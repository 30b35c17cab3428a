#pragma once

#include "engine/Math.h"
#include "engine/scene/Component.h"

namespace game {

/// Sends the log after eight swipes: right, down, left, up, down, right, up, left. For phones, where the configuration
/// allows it.
class SwipeLoggerView final : public engine::Component, public engine::FrameHook {
public:
    static const engine::ComponentClass type;

private:
    void OnFrame() override;

    engine::Vector2 _start;
    int _currentIndex = 0;
};

}  // namespace game
