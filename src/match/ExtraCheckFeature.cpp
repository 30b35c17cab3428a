#include "match/ExtraCheckFeature.h"

#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "gameinfo/PlayerInfos.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"

namespace game {
namespace {

constexpr char NoDice[] = "Dice were not been thrown after Roll button pressed.";

class AddTimerOnMakeDiceRollSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit AddTimerOnMakeDiceRollSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::MakeDiceRoll()}) {}

private:
    void Execute(const Entities&) override {
        if (!_contexts.gameFlow().hasGameTime()) return Log().Error("GameTime doesn't exist!");
        _gameplay.ReplaceDiceRollCommandTimer(_contexts.gameFlow().gameTime().Time, false);
    }
};

class ReceiveRollFromServerEventSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit ReceiveRollFromServerEventSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::DiceDrop()}) {}

private:
    bool Filter(GameplayEntity& dice) override {
        return dice.hasDiceDrop() && dice.diceDrop().State == DiceDropState::Dropped &&
               _gameplay.hasDiceRollCommandTimer();
    }
    void Execute(const Entities&) override {
        _gameplay.ReplaceDiceRollCommandTimer(_gameplay.diceRollCommandTimer().GameTimeOnThatMoment, true);
    }
};

class SuccessRollDiceEventSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit SuccessRollDiceEventSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::ShowDiceDrop()}) {}

private:
    void Execute(const Entities&) override {
        _gameplay.isAskDoubleCommand(false);
        if (_gameplay.hasDiceRollCommandTimer()) _gameplay.RemoveDiceRollCommandTimer();
    }
};

bool AreDiceMissing(GameplayContext& gameplay) {
    return gameplay.hasDiceRollCommandTimer() && !gameplay.diceRollCommandTimer().IsDiceReceived;
}

class SendEventSystem final : public MatchSystem<GameFlowEntity> {
public:
    explicit SendEventSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.gameFlow(), {GameFlowMatcher::GameTime()}) {}

private:
    static constexpr int SecondsToRoll = 14;

    bool Filter(GameFlowEntity& time) override {
        return time.hasGameTime() && AreDiceMissing(_gameplay) && MatchIs(_gameplay, MatchStatus::Started) &&
               time.gameTime().Time - _gameplay.diceRollCommandTimer().GameTimeOnThatMoment > SecondsToRoll;
    }

    void Execute(const Entities&) override {
        _gameplay.RemoveDiceRollCommandTimer();
        GameFlowContext& gameFlow = _contexts.gameFlow();
        if (gameFlow.hasConnectionSpeed() && gameFlow.connectionSpeed().Value != ConnectionSpeedEnum::Absent)
            Log().Error(NoDice);
    }
};

class EndGameEventSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit EndGameEventSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::ReadyToShowMatchResult()}) {}

private:
    void Execute(const Entities&) override {
        const bool hasLost = HasLost();
        if (_gameplay.isAskDoubleCommand() && hasLost) Log().Error("Lost the game after Asking Double");
        _gameplay.isAskDoubleCommand(false);
        if (AreDiceMissing(_gameplay)) {
            _gameplay.RemoveDiceRollCommandTimer();
            if (hasLost && (MatchIs(_gameplay, MatchStatus::Disconnect) || MatchIs(_gameplay, MatchStatus::TimeOut)))
                Log().Error(NoDice);
        }
        if (hasLost && IsOpponentOutOfTime() && !MatchIs(_gameplay, MatchStatus::Resign))
            Log().Error("Lost the game on Opponent's move (0 seconds)");
    }

    bool HasLost() {
        const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
        return player && _gameplay.hasMatchResult() && _gameplay.matchResult().WinnerId != player->playerInfo().Id;
    }

    bool IsOpponentOutOfTime() {
        if (!IsMoveBy(_gameplay, GameplayPlayerType::Opponent)) return false;
        for (const GameplayEntity& timer : _gameplay.GetGroup(GameplayMatcher::GameTimer()).entities())
            if (timer.gameTimer().PlayerType == GameplayPlayerType::Opponent) return timer.gameTimer().TimeLeft <= 0;
        return false;
    }
};

}  // namespace

ExtraCheckFeature::ExtraCheckFeature(Contexts& contexts) {
    Add<AddTimerOnMakeDiceRollSystem>(contexts);
    Add<ReceiveRollFromServerEventSystem>(contexts);
    Add<SuccessRollDiceEventSystem>(contexts);
    Add<SendEventSystem>(contexts);
    Add<EndGameEventSystem>(contexts);
}

}  // namespace game
