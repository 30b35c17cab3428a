/*
 * Runs chains of timed steps on scene objects, kept in the list of the current stage. A tween that
 * is cancelled or has lost its target is only marked as ended and leaves the list at the end of
 * Run, so a callback may start or cancel tweens meanwhile. The completion function is called after
 * the last step, not after a cancel.
 */
#include "engine/animation/Tween.h"

#include <algorithm>

#include "engine/Log.h"
#include "engine/scene/Stage.h"

namespace engine {

static bool isReduced = false;

bool isMotionReduced() { return isReduced; }

void isMotionReduced(bool value) { isReduced = value; }

int StartTween(SceneObject& target, std::vector<TweenStep> steps, std::function<void()> completed) {
    return Stage::current().tweens().Start(target, std::move(steps), std::move(completed));
}

void CancelTween(int tween) { Stage::current().tweens().Cancel(tween); }

void CancelTweens(const SceneObject& target) { Stage::current().tweens().CancelAll(target); }

int Tweens::Start(SceneObject& target, std::vector<TweenStep> steps, std::function<void()> completed) {
    // Advance reads the first step without a check, so there must be one.
    if (steps.empty()) steps.emplace_back();
    _tweens.emplace_back(new Tween{++_last, target, std::move(steps), std::move(completed)});
    return _last;
}

void Tweens::Cancel(int number) {
    for (const auto& tween : _tweens)
        if (tween->number == number) tween->isEnded = true;
}

void Tweens::CancelAll(const SceneObject& target) {
    for (const auto& tween : _tweens)
        if (tween->target.get() == &target) tween->isEnded = true;
}

bool Tweens::isRunning(int number) const {
    return std::ranges::any_of(
        _tweens, [=](const auto& tween) { return tween->number == number && !tween->isEnded && tween->target; });
}

void Tweens::Run(float deltaTime) {
    // A copy, so that a callback can add to the list; what it starts first moves in the next Run.
    const auto tweens = _tweens;
    for (const auto& tween : tweens) {
        if (tween->isEnded || !tween->target) {
            tween->isEnded = true;
            continue;
        }
        try {
            Advance(*tween, deltaTime);
        } catch (...) {
            tween->isEnded = true;
            LogException("a tween of " + (tween->target ? tween->target->path() : "a destroyed object"));
        }
    }
    std::erase_if(_tweens, [](const auto& tween) { return tween->isEnded; });
}

void Tweens::Advance(Tween& tween, float deltaTime) {
    tween.time += deltaTime;
    while (!tween.isEnded) {
        const TweenStep& step = tween.steps[tween.step];
        // Only steps that change something are shortened; mere waits keep their length.
        const float seconds = isReduced && step.change ? std::min(step.seconds, ReducedMotionSeconds) : step.seconds;
        const float share = seconds > 0 ? std::clamp(tween.time / seconds, 0.f, 1.f) : 1;
        if (step.change) {
            // There and back: 0.25 and 0.75 both give 0.5, and the step ends at 0.
            const float way = !step.isPingPong ? share : share < .5f ? 2 * share : 2 - 2 * share;
            step.change(Eased(step.ease, way, step.overshoot));
        }
        if (share < 1 || tween.isEnded) return;
        // Time left over goes to the next step: with 0.25 seconds gone, a step of 0.2 leaves 0.05.
        tween.time -= seconds;
        if (++tween.step < tween.steps.size()) continue;
        // Ended before the call, so that isRunning is already false inside it.
        tween.isEnded = true;
        if (tween.completed) tween.completed();
    }
}

}  // namespace engine
