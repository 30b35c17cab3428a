/*
 * Drives the timers by a chain of rules, each triggered by a component that an earlier one
 * replaces. The frame's delta time raises ElapsedTime, which renews TimeLeft and may complete the
 * timer; the new TimerState is then logged and may mark the timer for removal. The rule for
 * TimeLeft stands before the one for completion, which reads its result.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Timers.h"
#include "util/Logger.h"

namespace game {

/// The rest of a millisecond counts with the next frame; else a day would be over half an hour early.
static TimeSpan WholeMilliseconds(double seconds, double& rest) {
    // If a step of 0.0166 seconds becomes 16 milliseconds, 0.0006 seconds stay in rest and are
    // added to the next step.
    const TimeSpan whole = TimeSpan::FromSeconds(rest + seconds);
    rest += seconds - whole.totalSeconds();
    return whole;
}

static void Advance(TimersContext& timers, TimeSpan step) {
    // ElapsedTime is read without a check, so a Running timer must have it; StartTimer sees to
    // that.
    for (TimersEntity& timer : timers.GetGroup(TimersMatcher::TimerState()).entities())
        if (timer.timerState().Value == TimerStatus::Running)
            timer.ReplaceElapsedTime(timer.elapsedTime().Value + step);
}

static bool IsDue(const TimersEntity& timer, TimeSpan left) {
    if (!timer.hasUpdateFrequency()) return true;
    // With a frequency of 1 second and 10 seconds last told, 9.5 left is not due, but 9 left is.
    return timer.hasTimeLeft() && timer.timeLeft().Value - left >= timer.updateFrequency().Value;
}

/// Advances the named timers by real time, completes them and removes them one frame later.
void TimersFeature(ecs::Feature& feature, Contexts& contexts) {
    TimersContext& timers = contexts.timers();
    // The feature owns this value, because the rule below refers to it long after this function
    // has returned.
    auto& rest = feature.Keep<double>();

    feature.On("TimersIncrementSystem", contexts.gameFlow(), {GameFlowMatcher::GameDeltaTime()},
               [&](const GameFlowEntity& frame) {
                   const float seconds = frame.gameDeltaTime().TimeDelta;
                   if (seconds > 0) Advance(timers, WholeMilliseconds(seconds, rest));
               });
    feature.On("TimersTimeLeftSystem", timers, {TimersMatcher::ElapsedTime()}, [](TimersEntity& timer) {
        if (!timer.hasDurationTime()) return;
        const TimeSpan left = timer.durationTime().Value - timer.elapsedTime().Value;
        if (IsDue(timer, left)) timer.ReplaceTimeLeft(left);
    });
    feature.On("TimersCompleteSystem", timers, {TimersMatcher::ElapsedTime()}, [](TimersEntity& timer) {
        if (timer.hasTimeLeft() && timer.timeLeft().Value <= TimeSpan())
            timer.ReplaceTimerState(TimerStatus::Completed);
    });
    feature.On("TimersLogSystem", timers, {TimersMatcher::TimerState()}, [](const TimersEntity& timer) {
        if (timer.hasTimerType())
            Log().Debug("Timer: {0}, State: {1}", timer.timerType().Value, timer.timerState().Value);
    });
    feature.On("TimersTearDownSystem", timers, {TimersMatcher::TimerState()}, [](TimersEntity& timer) {
        const TimerStatus state = timer.timerState().Value;
        // The timer is only marked here, so its final state can still be read until the cleanup
        // system destroys it.
        if (state == TimerStatus::Stopped || state == TimerStatus::Completed) timer.isReadyToDestroy(true);
    });
    feature.Add<ecs::NextFrameCleanupSystem>(timers, TimersMatcher::ReadyToDestroy());
}

}  // namespace game
