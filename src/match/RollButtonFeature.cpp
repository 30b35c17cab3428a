#include "match/RollButtonFeature.h"

#include "analytics/BIAttributes.h"
#include "analytics/BIEventNameEnum.h"
#include "analytics/BIEventTypeEnum.h"
#include "app/Timers.h"
#include "contexts/BI.h"
#include "contexts/GameInfo.h"
#include "contexts/Timers.h"
#include "ftue/FtueItems.h"
#include "gameinfo/PlayerInfos.h"
#include "match/MatchLevel.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"

namespace game {
namespace {

class ShowRollButtonSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit ShowRollButtonSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::DiceDrop()}) {}

private:
    bool Filter(GameplayEntity& dice) override {
        return dice.hasDiceDrop() && dice.diceDrop().State == DiceDropState::ReadyToDrop &&
               IsMoveBy(_gameplay, GameplayPlayerType::Player) && !IsAutoRolling() &&
               (IsGameplayFtueRunning(_contexts.ftue()) || CanDouble(_gameplay) ||
                _gameplay.moveOrder().Number == MoveOrderComponent::StartValue);
    }
    bool IsAutoRolling() {
        return _gameplay.hasAutoRollSettings() && _gameplay.autoRollSettings().Status == AutoRollStatus::On &&
               _gameplay.autoRollSettings().Count > 0;
    }

    void Execute(const Entities&) override { _gameplay.isShowRollButton(true); }
};

class HideRollButtonSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit HideRollButtonSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::DiceDrop(), GameplayMatcher::Match()}) {}

private:
    bool Filter(GameplayEntity& entity) override {
        return (entity.hasDiceDrop() && entity.diceDrop().State != DiceDropState::ReadyToDrop) ||
               (entity.hasMatch() && entity.match().Status != MatchStatus::Started);
    }

    void Execute(const Entities&) override { _gameplay.isShowRollButton(false); }
};

class StartRollButtonAppearanceTimerSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit StartRollButtonAppearanceTimerSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::TurnStart()}) {}

private:
    bool Filter(GameplayEntity& turn) override {
        return turn.hasTurnStart() && IsMoveBy(_gameplay, GameplayPlayerType::Player) &&
               _gameplay.hasAutoRollSettings() && _gameplay.autoRollSettings().Status != AutoRollStatus::On &&
               _gameplay.hasDoubleInfo() && _gameplay.doubleInfo().Status == DoubleStatus::Successful &&
               (_gameplay.moveOrder().Number == MoveOrderComponent::StartValue || CanDouble(_gameplay));
    }

    void Execute(const Entities&) override {
        StartTimer(_contexts.timers(), TimerName::RollButtonAppearanceReport, TimeSpan::FromSeconds(10));
    }
};

class StopRollButtonAppearanceTimerSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit StopRollButtonAppearanceTimerSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::ShowRollButton(), GameplayMatcher::MakeDiceRoll(),
                                 GameplayMatcher::DiceDropped()}) {}

private:
    void Execute(const Entities&) override { CancelTimer(_contexts.timers(), TimerName::RollButtonAppearanceReport); }
};

class ForceCompeteRollButtonAppearanceTimerOnMatchResultSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit ForceCompeteRollButtonAppearanceTimerOnMatchResultSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::MatchResult()}) {}

private:
    bool Filter(GameplayEntity& entity) override {
        const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
        return entity.hasMatchResult() && player && player->playerInfo().Id != entity.matchResult().WinnerId &&
               (MatchIs(_gameplay, MatchStatus::TimeOut) || MatchIs(_gameplay, MatchStatus::Disconnect)) &&
               IsTimerRunning(_contexts.timers(), TimerName::RollButtonAppearanceReport);
    }

    void Execute(const Entities&) override { CompleteTimer(_contexts.timers(), TimerName::RollButtonAppearanceReport); }
};

class SendEventOnRollButtonAppearanceTimerCompletedSystem final : public MatchTimerSystem {
public:
    explicit SendEventOnRollButtonAppearanceTimerCompletedSystem(Contexts& contexts)
        : MatchTimerSystem(contexts, TimerName::RollButtonAppearanceReport) {}

private:
    void OnCompleted() override {
        const LevelInfoComponent* level = LevelInfo(_gameplay);
        BIEntity& event = _contexts.bI().CreateEntity();
        event.AddBIEvent(BIEventNameEnum::RollButtonNotAppeared);
        event.AddBIEventType(_gameplay.hasMatchResult() ? BIEventTypeEnum::MatchEnd : BIEventTypeEnum::TimeOut);
        event.AddBIEventAttributes(std::make_shared<BIAttributes>(BIAttributes{
            {"canDouble", CanDouble(_gameplay)},
            {"isDiceDropped", _gameplay.isDiceDropped()},
            {"isBreakTheBoard", IsBreakTheBoardLocation(_contexts)},
            {"isAchievementBoard", level && level->IsAchievements},
            {"isAgainstTheClock", level && level->AgainstTheClock},
            {"isChallenge", level && level->IsChallenge},
            {"isFTUEOn", IsGameplayFtueRunning(_contexts.ftue())},
            {"isAutorollOn",
             _gameplay.hasAutoRollSettings() && _gameplay.autoRollSettings().Status == AutoRollStatus::On},
        }));
    }
};

}  // namespace

RollButtonFeature::RollButtonFeature(Contexts& contexts) {
    Add<ShowRollButtonSystem>(contexts);
    Add<HideRollButtonSystem>(contexts);
}

RollButtonAppearanceTimerFeature::RollButtonAppearanceTimerFeature(Contexts& contexts) {
    Add<StartRollButtonAppearanceTimerSystem>(contexts);
    Add<StopRollButtonAppearanceTimerSystem>(contexts);
    Add<ForceCompeteRollButtonAppearanceTimerOnMatchResultSystem>(contexts);
    Add<SendEventOnRollButtonAppearanceTimerCompletedSystem>(contexts);
}

}  // namespace game
