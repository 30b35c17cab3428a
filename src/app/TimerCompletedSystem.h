#pragma once

#include "app/Timers.h"
#include "contexts/Contexts.h"
#include "contexts/Timers.h"
#include "ecs/Systems.h"

namespace game {

/// Does its work when a timer of that name has completed, if that still matters.
class TimerCompletedSystem : public ecs::ReactiveSystem<TimersEntity> {
protected:
    TimerCompletedSystem(Contexts& contexts, TimerName timer)
        : ReactiveSystem(contexts.timers(), {TimersMatcher::TimerState()}), _contexts(contexts), _timer(timer) {}

    Contexts& _contexts;

private:
    virtual bool Matters() { return true; }
    virtual void OnCompleted() = 0;

    bool Filter(TimersEntity& timer) final {
        return IsTimerInState(timer, _timer, TimerStatus::Completed) && Matters();
    }
    void Execute(const Entities&) final { OnCompleted(); }

    const TimerName _timer;
};

}  // namespace game
