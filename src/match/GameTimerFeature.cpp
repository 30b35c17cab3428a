#include "match/GameTimerFeature.h"

#include "contexts/GameFlow.h"
#include "contexts/Sound.h"
#include "gameflow/GameStates.h"
#include "match/MatchLevel.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

GameplayEntity* FindTimer(GameplayContext& gameplay, GameplayPlayerType player) {
    for (GameplayEntity& timer : gameplay.GetGroup(GameplayMatcher::GameTimer()).entities())
        if (timer.gameTimer().PlayerType == player) return &timer;
    return nullptr;
}

/// Milliseconds that the turn has left.
std::int64_t TimeLeft(Contexts& contexts) {
    return GetTimerTime(contexts.gameplay(), contexts.gameFlow().gameServerTime().CurrentTime);
}

class GameTimerStartSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit GameTimerStartSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::TurnStart()}) {}

private:
    bool Filter(GameplayEntity& turn) override { return turn.hasTurnStart(); }

    void Execute(const Entities& turns) override {
        if (!_gameplay.hasMoveOrder()) return Log().Warning("Turn has been started but move order is missing!");
        const LevelInfoComponent* level = LevelInfo(_gameplay);
        if (!level) return Log().Warning("GameTimerStartSystem: cannot find location");
        if (TimeLeft(_contexts) < 0) return Log().Warning("Time left is 0");
        const GameplayPlayerType player = _gameplay.moveOrder().Player;
        GameplayEntity* timer = FindTimer(_gameplay, player);
        (timer ? *timer : _gameplay.CreateEntity())
            .ReplaceGameTimer(
                player, 0,
                level->AgainstTheClock ? turns[0].turnStart().MillisecondsRemaining : level->TimeForMove.milliseconds,
                true);
    }
};

class GameTimerUpdateSystem final : public MatchSystem<GameFlowEntity> {
public:
    explicit GameTimerUpdateSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.gameFlow(), {GameFlowMatcher::GameTime()}) {}

private:
    bool Filter(GameFlowEntity&) override {
        const GameplayEntity* timer = FindTimer(_gameplay, GetMoveOrderPlayerType(_gameplay));
        return IsIn(_contexts.gameFlow(), GameState::Gameplay) && MatchIs(_gameplay, MatchStatus::Started) && timer &&
               timer->gameTimer().Started && HasTurnStart(_gameplay);
    }

    void Execute(const Entities&) override {
        const GameplayPlayerType player = _gameplay.moveOrder().Player;
        const std::int64_t left = TimeLeft(_contexts);
        for (const GameplayEntity& turn : _gameplay.GetGroup(GameplayMatcher::TurnStart()).entities())
            if (turn.turnStart().MoveOrder == _gameplay.moveOrder().Number)
                FindTimer(_gameplay, player)
                    ->ReplaceGameTimer(player, turn.turnStart().MillisecondsRemaining - left, left, left >= 0);
    }
};

/// Tick and tock while the player's time is short.
class EmergencyTimerSoundSystem : public MatchSystem<GameplayEntity> {
protected:
    explicit EmergencyTimerSoundSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::GameTimer()}) {}

private:
    virtual bool IsShort(const GameTimerComponent& timer, const LevelInfoComponent& level) = 0;

    bool Filter(GameplayEntity& timer) final {
        const LevelInfoComponent* level = LevelInfo(_gameplay);
        return level && timer.hasGameTimer() && timer.gameTimer().Started &&
               timer.gameTimer().PlayerType == GameplayPlayerType::Player && _gameplay.hasDoubleInfo() &&
               _gameplay.doubleInfo().Status != DoubleStatus::Recieved && IsShort(timer.gameTimer(), *level);
    }

    void Execute(const Entities&) final {
        _contexts.sound().CreateEntity().AddPlaySound(_isTac ? GameSoundKey::TimerTac : GameSoundKey::TimerTic);
        _isTac = !_isTac;
    }

    bool _isTac = false;
};

class PlayEmergencyTimerSoundSystem final : public EmergencyTimerSoundSystem {
public:
    explicit PlayEmergencyTimerSoundSystem(Contexts& contexts) : EmergencyTimerSoundSystem(contexts) {}

private:
    static constexpr int CriticalTimerTimeThreshold = 11'000;

    bool IsShort(const GameTimerComponent& timer, const LevelInfoComponent& level) override {
        return !level.AgainstTheClock && timer.TimeLeft < CriticalTimerTimeThreshold;
    }
};

class AgainstTheClockPlayEmergencyTimerSoundSystem final : public EmergencyTimerSoundSystem {
public:
    explicit AgainstTheClockPlayEmergencyTimerSoundSystem(Contexts& contexts) : EmergencyTimerSoundSystem(contexts) {}

private:
    static constexpr int CriticalTimerTimeLeftThreshold = 31'000, CriticalTimerTimeSpentThreshold = 29'000;

    bool IsShort(const GameTimerComponent& timer, const LevelInfoComponent& level) override {
        return level.AgainstTheClock &&
               (timer.TimeLeft < CriticalTimerTimeLeftThreshold || timer.TimeSpent > CriticalTimerTimeSpentThreshold);
    }
};

class MatchSynchronizedSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit MatchSynchronizedSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::ProcessedStartTurn(), GameplayMatcher::ReadyToShowMatchResult()}) {}

private:
    void Execute(const Entities&) override { _gameplay.isMatchSynchronizing(false); }
};

class ShowHideMatchSynchSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit ShowHideMatchSynchSystem(Contexts& contexts)
        : MatchSystem(contexts, {AddedOrRemoved(GameplayMatcher::MatchSynchronizing())}) {}

private:
    void Execute(const Entities&) override {
        const bool isWaiting = _gameplay.isMatchSynchronizing();
        ShowWaiting(_contexts.popup(), isWaiting, *this, isWaiting ? "Match synchronizing..." : "");
    }
};

class TimeOutMatchFinishSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit TimeOutMatchFinishSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::GameTimer()}) {}

private:
    bool Filter(GameplayEntity& timer) override {
        const bool isReplaying = IsMoveBy(_gameplay, GameplayPlayerType::Opponent) && _gameplay.hasOpponentMove();
        return timer.hasGameTimer() && timer.gameTimer().Started && timer.gameTimer().TimeLeft <= 0 && !isReplaying &&
               (MatchIs(_gameplay, MatchStatus::Started) || MatchIs(_gameplay, MatchStatus::Resign));
    }
    void Execute(const Entities&) override { _gameplay.isMatchSynchronizing(true); }
};

}  // namespace

GameTimerFeature::GameTimerFeature(Contexts& contexts) {
    Add<GameTimerStartSystem>(contexts);
    Add<GameTimerUpdateSystem>(contexts);
    Add<PlayEmergencyTimerSoundSystem>(contexts);
    Add<AgainstTheClockPlayEmergencyTimerSoundSystem>(contexts);
}

MatchSynchronizeFeature::MatchSynchronizeFeature(Contexts& contexts) {
    Add<MatchSynchronizedSystem>(contexts);
    Add<ShowHideMatchSynchSystem>(contexts);
    Add<TimeOutMatchFinishSystem>(contexts);
}

}  // namespace game
