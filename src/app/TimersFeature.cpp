#include "app/TimersFeature.h"

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Timers.h"
#include "util/Logger.h"

namespace game {
namespace {

class TimersIncrementSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit TimersIncrementSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameDeltaTime()}),
          _timers(contexts.timers().GetGroup(TimersMatcher::TimerState())) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasGameDeltaTime() && entity.gameDeltaTime().TimeDelta > 0;
    }

    void Execute(const Entities& entities) override {
        float seconds = 0;
        for (const GameFlowEntity& entity : entities) seconds += entity.gameDeltaTime().TimeDelta;
        const TimeSpan step = TimeSpan::FromSeconds(seconds);
        for (TimersEntity& timer : _timers.entities())
            if (timer.timerState().Value == TimerStatus::Running)
                timer.ReplaceElapsedTime(timer.elapsedTime().Value + step);
    }

    ecs::GroupOf<TimersEntity> _timers;
};

class TimersTimeLeftSystem final : public ecs::ReactiveSystem<TimersEntity> {
public:
    explicit TimersTimeLeftSystem(Contexts& contexts)
        : ReactiveSystem(contexts.timers(), {TimersMatcher::ElapsedTime()}) {}

private:
    bool Filter(TimersEntity& timer) override { return timer.hasDurationTime() && timer.hasElapsedTime(); }

    void Execute(const Entities& timers) override {
        for (TimersEntity& timer : timers) {
            const TimeSpan left = timer.durationTime().Value - timer.elapsedTime().Value;
            if (IsDue(timer, left)) timer.ReplaceTimeLeft(left);
        }
    }

    static bool IsDue(const TimersEntity& timer, TimeSpan left) {
        if (!timer.hasUpdateFrequency()) return true;
        return timer.hasTimeLeft() && timer.timeLeft().Value - left >= timer.updateFrequency().Value;
    }
};

class TimersCompleteSystem final : public ecs::ReactiveSystem<TimersEntity> {
public:
    explicit TimersCompleteSystem(Contexts& contexts)
        : ReactiveSystem(contexts.timers(), {TimersMatcher::ElapsedTime()}) {}

private:
    bool Filter(TimersEntity& timer) override { return timer.hasTimeLeft(); }

    void Execute(const Entities& timers) override {
        for (TimersEntity& timer : timers)
            if (timer.timeLeft().Value <= TimeSpan()) timer.ReplaceTimerState(TimerStatus::Completed);
    }
};

class TimersLogSystem final : public ecs::ReactiveSystem<TimersEntity> {
public:
    explicit TimersLogSystem(Contexts& contexts) : ReactiveSystem(contexts.timers(), {TimersMatcher::TimerState()}) {}

private:
    bool Filter(TimersEntity& timer) override { return timer.hasTimerType() && timer.hasTimerState(); }

    void Execute(const Entities& timers) override {
        static const Logger logger(typeid(TimersLogSystem));
        std::string text;
        for (const TimersEntity& timer : timers)
            text += Format("Timer: {0}, State: {1}\n", timer.timerType().Value, timer.timerState().Value);
        logger.Debug("{0}", text);
    }
};

class TimersTearDownSystem final : public ecs::ReactiveSystem<TimersEntity> {
public:
    explicit TimersTearDownSystem(Contexts& contexts)
        : ReactiveSystem(contexts.timers(), {TimersMatcher::TimerState()}) {}

private:
    bool Filter(TimersEntity& timer) override {
        return timer.hasTimerState() &&
               (timer.timerState().Value == TimerStatus::Stopped || timer.timerState().Value == TimerStatus::Completed);
    }

    void Execute(const Entities& timers) override {
        for (TimersEntity& timer : timers) timer.isReadyToDestroy(true);
    }
};

}  // namespace

TimersFeature::TimersFeature(Contexts& contexts) {
    Add<TimersIncrementSystem>(contexts);
    Add<TimersTimeLeftSystem>(contexts);
    Add<TimersCompleteSystem>(contexts);
    Add<TimersLogSystem>(contexts);
    Add<TimersTearDownSystem>(contexts);
    Add<ecs::NextFrameCleanupSystem>(contexts.timers(), TimersMatcher::ReadyToDestroy());
}

}  // namespace game
