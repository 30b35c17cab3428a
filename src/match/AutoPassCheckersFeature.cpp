#include "match/AutoPassCheckersFeature.h"

#include "app/Timers.h"
#include "contexts/Timers.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/GameplayUtils.h"
#include "match/MatchSystem.h"
#include "match/PassFinder.h"
#include "match/Turns.h"
#include "popups/Consts.h"

namespace game {
namespace {

class AutomoveCheckersDelaySystem final : public MatchSystem<GameplayEntity> {
public:
    explicit AutomoveCheckersDelaySystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::DiceDropped()}) {}

private:
    bool Filter(GameplayEntity&) override { return IsMoveBy(_gameplay, GameplayPlayerType::Player); }
    void Execute(const Entities&) override {
        StartTimer(_contexts.timers(), TimerName::AutoPassStartDelay,
                   IsEmergencyTimerNow(_contexts) ? TimeSpan() : Consts::Gameplay::AutoPassStartDelay);
    }
};

class AutomoveCancelSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit AutomoveCancelSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::AttemptToShowPopupDiceSelect(), GameplayMatcher::PointDrag(),
                                 GameplayMatcher::PointDragInProgress()}) {}

private:
    bool Filter(GameplayEntity&) override { return IsTimerRunning(_contexts.timers(), TimerName::AutoPassStartDelay); }
    void Execute(const Entities&) override { CancelTimer(_contexts.timers(), TimerName::AutoPassStartDelay); }
};

void Attempt(GameplayContext& gameplay, const Pass& pass) {
    gameplay.CreateEntity().AddAutoPassAttempt(pass.From, pass.To);
}

class AutoMoveCheckersIdentitySystem final : public MatchTimerSystem {
public:
    explicit AutoMoveCheckersIdentitySystem(Contexts& contexts)
        : MatchTimerSystem(contexts, TimerName::AutoPassStartDelay) {}

private:
    bool Matters() override {
        return FeatureSwitch(&Ftrs::CheckerAutomove)(_contexts.gameInfo()) &&
               IsMoveBy(_gameplay, GameplayPlayerType::Player);
    }

    void OnCompleted() override {
        const GameplayEntity* step = GetLastActionEntity(_gameplay);
        if (!step || step->action().TurnOrder > 0 || step->action().AvailablePasses.empty()) return;
        const auto plays = GetPlays(GetBoard(_gameplay), step->action().AvailableValues, GameplayPlayerType::Player);
        // Every way ends on the same board.
        if (plays.size() == 1) Attempt(_gameplay, step->action().AvailablePasses[0]);
    }
};

class AutoMoveCheckersSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit AutoMoveCheckersSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::PassOption()}) {}

private:
    bool Filter(GameplayEntity& step) override {
        return _gameplay.isAutoPlaying() && &step == GetLastActionEntity(_gameplay) && step.action().TurnOrder > 0 &&
               IsMoveBy(_gameplay, GameplayPlayerType::Player) && !step.action().AvailablePasses.empty();
    }
    void Execute(const Entities& steps) override { Attempt(_gameplay, steps[0].action().AvailablePasses[0]); }
};

class MarkGameplayAsAutoPlayable final : public MatchSystem<GameplayEntity> {
public:
    explicit MarkGameplayAsAutoPlayable(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::AutoPassAttempt()}) {}

private:
    void Execute(const Entities&) override { _gameplay.isAutoPlaying(true); }
};

/// The attempt is made like one by the player.
void MakePassAttempt(GameplayContext& gameplay) {
    const auto attempts = gameplay.GetGroup(GameplayMatcher::AutoPassAttempt()).entities();
    if (attempts.size() == 0) return;
    const auto [from, to] = attempts[0].autoPassAttempt();
    attempts[0].Destroy();
    gameplay.ReplacePassAttempt(from, to);
}

class StartAutoPassTimerSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit StartAutoPassTimerSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::AutoPassAttempt()}) {}

private:
    bool Filter(GameplayEntity&) override { return IsMoveBy(_gameplay, GameplayPlayerType::Player); }

    void Execute(const Entities&) override {
        if (IsEmergencyTimerNow(_contexts)) return MakePassAttempt(_gameplay);
        StartTimer(_contexts.timers(), TimerName::AutoPassStep, Consts::Gameplay::AutoPassMoveDelay);
    }
};

class MakePassAttemptSystem final : public MatchTimerSystem {
public:
    explicit MakePassAttemptSystem(Contexts& contexts) : MatchTimerSystem(contexts, TimerName::AutoPassStep) {}

private:
    bool Matters() override { return IsMoveBy(_gameplay, GameplayPlayerType::Player); }
    void OnCompleted() override { MakePassAttempt(_gameplay); }
};

class EndTurnWhenAllAutoPassAttemptsCompletedSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit EndTurnWhenAllAutoPassAttemptsCompletedSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::MoveComplete()}) {}

private:
    bool Filter(GameplayEntity& step) override {
        return step.isMoveComplete() && IsMoveBy(_gameplay, GameplayPlayerType::Player) && _gameplay.isAutoPlaying();
    }

    void Execute(const Entities& steps) override {
        steps[0].isWaitForStepAccepted(true);
        StartTimer(_contexts.timers(), TimerName::TurnAutoComplete,
                   IsEmergencyTimerNow(_contexts) ? TimeSpan() : Consts::Gameplay::AutoPassAutoCompleteDelay);
    }
};

class UnMarkGameplayAsAutoPlayable final : public MatchSystem<GameplayEntity> {
public:
    explicit UnMarkGameplayAsAutoPlayable(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::MoveOrder()}) {}

private:
    bool Filter(GameplayEntity&) override { return !IsMoveBy(_gameplay, GameplayPlayerType::Player); }

    void Execute(const Entities&) override {
        for (GameplayEntity& attempt : _gameplay.GetGroup(GameplayMatcher::AutoPassAttempt()).entities())
            attempt.Destroy();
        _gameplay.isAutoPlaying(false);
    }
};

class TurnOffHighlihtsWhenAutoPlay final : public MatchSystem<GameplayEntity> {
public:
    explicit TurnOffHighlihtsWhenAutoPlay(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::AutoPlaying()}) {}

private:
    void Execute(const Entities&) override {
        for (GameplayEntity& point : _gameplay.GetGroup(GameplayMatcher::PointHighlighted()).entities())
            point.isPointHighlighted(false);
    }
};

}  // namespace

AutoPassCheckersFeature::AutoPassCheckersFeature(Contexts& contexts) {
    Add<AutomoveCheckersDelaySystem>(contexts);
    Add<AutomoveCancelSystem>(contexts);
    Add<AutoMoveCheckersIdentitySystem>(contexts);
    Add<AutoMoveCheckersSystem>(contexts);
    Add<MarkGameplayAsAutoPlayable>(contexts);
    Add<StartAutoPassTimerSystem>(contexts);
    Add<MakePassAttemptSystem>(contexts);
    Add<EndTurnWhenAllAutoPassAttemptsCompletedSystem>(contexts);
    Add<UnMarkGameplayAsAutoPlayable>(contexts);
    Add<TurnOffHighlihtsWhenAutoPlay>(contexts);
}

}  // namespace game
