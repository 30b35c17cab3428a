/*
 * Keeps timers as entities that are found by their TimerType. StartTimer creates one that is
 * Running with its full time left, and the lookups scan the group for the first match or give
 * null. CompleteTimer only replaces the state, to which the rules added by OnTimer react, whereas
 * CancelTimer destroys the entity without setting that state.
 */
#include "app/Timers.h"

#include "contexts/Contexts.h"
#include "contexts/Timers.h"
#include "ecs/Systems.h"
#include "util/Logger.h"

namespace game {

TimersEntity& StartTimer(TimersContext& timers, TimerName type, TimeSpan duration,
                         std::optional<TimeSpan> updateFrequency) {
    TimersEntity& timer = timers.CreateEntity();
    timer.ReplaceTimerType(type);
    timer.ReplaceTimerState(TimerStatus::Running);
    timer.ReplaceElapsedTime(TimeSpan());
    timer.ReplaceDurationTime(duration);
    timer.ReplaceTimeLeft(duration);
    // Without this component TimeLeft is renewed at each change of ElapsedTime.
    if (updateFrequency) timer.ReplaceUpdateFrequency(*updateFrequency);
    return timer;
}

// The type is compared first, so the condition sees only timers of that name. The order of the
// group decides between several.
template <class TCondition>
static TimersEntity* FindTimer(TimersContext& timers, TimerName type, TCondition condition) {
    for (TimersEntity& timer : timers.GetGroup(TimersMatcher::TimerType()).entities())
        if (timer.timerType().Value == type && condition(timer)) return &timer;
    return nullptr;
}

TimersEntity* GetTimerEntity(TimersContext& timers, TimerName type) {
    return FindTimer(timers, type, [](const TimersEntity&) { return true; });
}

TimersEntity* GetTimerEntity(TimersContext& timers, TimerName type, TimerStatus status) {
    return FindTimer(timers, type, [&](const TimersEntity& timer) { return IsTimerInState(timer, type, status); });
}

void CompleteTimer(TimersContext& timers, TimerName type) {
    // Completed timers are passed over, so their rules aren't triggered again. With two timers of
    // one name, the first Completed and the second Running, the second is completed.
    TimersEntity* timer = FindTimer(timers, type, [](const TimersEntity& timer) {
        return timer.hasTimerState() && timer.timerState().Value != TimerStatus::Completed;
    });
    if (timer) timer->ReplaceTimerState(TimerStatus::Completed);
}

void CancelTimer(TimersContext& timers, TimerName type) {
    static const Logger logger(typeid(TimersContext));
    TimersEntity* timer = GetTimerEntity(timers, type);
    if (!timer) return;
    logger.Debug("Timer: {0}, State: Cancelled", type);
    timer->Destroy();
}

bool IsTimerRunning(TimersContext& timers, TimerName type) {
    const TimersEntity* timer = GetTimerEntity(timers, type);
    return timer && IsTimerInState(*timer, type, TimerStatus::Running);
}

void OnTimer(ecs::Feature& feature, std::string name, Contexts& contexts, TimerName type,
             std::function<void()> handler) {
    // The trigger fires for timers of every name and for each state set, so the handler runs only
    // after the check of both.
    feature.On(std::move(name), contexts.timers(), {TimersMatcher::TimerState()},
               [type, handler = std::move(handler)](const TimersEntity& timer) {
                   if (IsTimerInState(timer, type, TimerStatus::Completed)) handler();
               });
}

bool IsTimerInState(const TimersEntity& timer, TimerName type, TimerStatus status) {
    return timer.hasTimerType() && timer.timerType().Value == type && timer.hasTimerState() &&
           timer.timerState().Value == status;
}

}  // namespace game
