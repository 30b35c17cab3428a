#pragma once

#include "engine/animation/Tween.h"
#include "ui/TweenType.h"

namespace game {

class TweenContext;

/// An engine's tween that rules watch: while it runs it has an entity, whose MainTween says what it is for. Completed
/// comes for one frame when it has reached its end, never when it is cancelled.
int StartTween(TweenContext& tweens, TweenType type, engine::SceneObject& target, std::vector<engine::TweenStep> steps,
               std::function<void()> completed = {});

}  // namespace game
