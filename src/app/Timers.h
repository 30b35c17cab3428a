#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/TimerName.h"
#include "app/TimerStatus.h"
#include "util/TimeSpan.h"

/// Every delay and countdown of the game is a named timer: systems start it and react when its state becomes Completed.
namespace ecs {
class Feature;
}

namespace game {

class Contexts;
class TimersContext;
class TimersEntity;

/// Always a new timer, even when one of that name runs. Its TimeLeft is told after each drop by updateFrequency.
TimersEntity& StartTimer(TimersContext& timers, TimerName type, TimeSpan duration,
                         std::optional<TimeSpan> updateFrequency = {});

/// These take the first timer of that name, if there is one.
void CompleteTimer(TimersContext& timers, TimerName type);
/// It never completes.
void CancelTimer(TimersContext& timers, TimerName type);
TimersEntity* GetTimerEntity(TimersContext& timers, TimerName type);
TimersEntity* GetTimerEntity(TimersContext& timers, TimerName type, TimerStatus status);
bool IsTimerRunning(TimersContext& timers, TimerName type);

/// A rule for when a timer of that name has completed.
void OnTimer(ecs::Feature& feature, std::string name, Contexts& contexts, TimerName type,
             std::function<void()> handler);

bool IsTimerInState(const TimersEntity& timer, TimerName type, TimerStatus status);

}  // namespace game
