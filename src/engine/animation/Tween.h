#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/animation/Ease.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/// A change over some time, or a wait when it changes nothing.
struct TweenStep {
    float seconds = 0;
    /// Told each frame how far it is, from 0 to 1, eased: some eases go beyond.
    std::function<void(float share)> change;
    Ease ease = Ease::Linear;
    /// There in half of the time, and back.
    bool isPingPong = false;
    float overshoot = Overshoot;
};

/// Runs the steps one after the other, with the animators; the next step gets what a frame leaves over. It ends with
/// its target, without completing. The returned number serves to cancel it.
int StartTween(SceneObject& target, std::vector<TweenStep> steps, std::function<void()> completed = {});
/// Leaves everything where it is, and completes nothing.
void CancelTween(int tween);
void CancelTweens(const SceneObject& target);

/// "Less motion": whatever moves by itself is there in a moment, and what would go on for ever stands still. Messages
/// stay as long as ever.
bool isMotionReduced();
void isMotionReduced(bool value);
constexpr float ReducedMotionSeconds = .12f;

/// The running tweens of a stage.
class Tweens {
public:
    int Start(SceneObject& target, std::vector<TweenStep> steps, std::function<void()> completed);
    void Cancel(int number);
    void CancelAll(const SceneObject& target);
    bool isRunning(int number) const;
    void Run(float deltaTime);

private:
    struct Tween {
        int number;
        Ref<SceneObject> target;
        std::vector<TweenStep> steps;
        std::function<void()> completed;
        std::size_t step = 0;
        float time = 0;
        bool isEnded = false;
    };

    static void Advance(Tween& tween, float deltaTime);

    std::vector<std::shared_ptr<Tween>> _tweens;
    int _last = 0;
};

}  // namespace engine
