#include "match/MoveCompleteFeature.h"

#include <algorithm>

#include "app/EntityExtentions.h"
#include "app/Timers.h"
#include "backend/hubs/HubCalls.h"
#include "backend/records/MoveInfo.h"
#include "contexts/Timers.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"
#include "popups/Consts.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

class AutoCompleteSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit AutoCompleteSystem(Contexts& contexts)
        : MatchSystem(contexts, {AddedOrRemoved(GameplayMatcher::Action())}) {}

private:
    bool Filter(GameplayEntity&) override {
        return IsMoveBy(_gameplay, GameplayPlayerType::Player) && !_gameplay.isAutoPlaying();
    }

    void Execute(const Entities& steps) override {
        for (GameplayEntity& step : steps) {
            CancelTimer(_contexts.timers(), TimerName::TurnAutoComplete);
            if (!step.isAlive() || !step.isMoveComplete()) continue;
            const bool mayUndo = !GetPassesOfCurrentMove(_gameplay).empty() && !IsEmergencyTimerNow(_contexts);
            step.isWaitForStepAccepted(mayUndo);
            if (!mayUndo) return TurnComplete(_gameplay, *this);
            StartTimer(_contexts.timers(), TimerName::TurnAutoComplete, Consts::Gameplay::DoneButtonAutoCompleteDelay);
            return;
        }
    }
};

class AutoCompleteByTimerSystem final : public MatchTimerSystem {
public:
    explicit AutoCompleteByTimerSystem(Contexts& contexts) : MatchTimerSystem(contexts, TimerName::TurnAutoComplete) {}

private:
    bool Matters() override { return IsMoveBy(_gameplay, GameplayPlayerType::Player); }

    void OnCompleted() override {
        GameplayEntity* step = GetLastActionEntity(_gameplay);
        if (!step || !step->isWaitForStepAccepted())
            return Log().Error("Autocomplete has been done but entity with isWaitForStepAccepted haven't found!");
        step->isWaitForStepAccepted(false);
        TurnComplete(_gameplay, *this);
    }
};

/// The player sees the dice and has nothing left to play.
bool IsPlayerMoveOver(GameplayContext& gameplay) {
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    return gameplay.hasMatch() && IsMoveBy(gameplay, GameplayPlayerType::Player) && gameplay.isShowDiceDrop() && step &&
           step->action().AvailablePasses.empty() && !step->isMoveComplete();
}

class CheckForPlayerMoveCompleteSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit CheckForPlayerMoveCompleteSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::Action(), GameplayMatcher::ShowDiceDrop()}) {}

private:
    bool Filter(GameplayEntity&) override { return IsPlayerMoveOver(_gameplay); }

    void Execute(const Entities&) override {
        const bool hasPlayed = GetLastActionEntity(_gameplay)->action().TurnOrder > 0;
        StartTimer(_contexts.timers(), TimerName::PlayerMoveComplete, TimeSpan::FromSeconds(hasPlayed ? 0 : 1.2));
    }
};

class PlayerMoveCompleteSystem final : public MatchTimerSystem {
public:
    explicit PlayerMoveCompleteSystem(Contexts& contexts) : MatchTimerSystem(contexts, TimerName::PlayerMoveComplete) {}

private:
    bool Matters() override { return IsPlayerMoveOver(_gameplay); }

    void OnCompleted() override {
        const int last = GetLastActionEntity(_gameplay)->action().TurnOrder;
        AddStep(_gameplay, {}, last + 1).isMoveComplete(true);
    }
};

class PlayerTurnCompleteSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit PlayerTurnCompleteSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::TurnComplete()}) {}

private:
    /// A turn in which somebody has doubled has no move.
    bool Filter(GameplayEntity& step) override {
        return step.hasTurnComplete() && IsMoveBy(_gameplay, GameplayPlayerType::Player) && _gameplay.hasDoubleInfo() &&
               _gameplay.doubleInfo().Status == DoubleStatus::Successful;
    }

    void Execute(const Entities& steps) override {
        // The player may have been faster than the timer.
        CancelTimer(_contexts.timers(), TimerName::TurnAutoComplete);
        steps[0].isWaitForStepAccepted(false);
        const MoveInfo move{GetPassesOfCurrentMove(_gameplay), GetBoardState(_gameplay)};
        if (move.Moves.empty()) steps[0].isNoAvailableMoves(true);
        MakeSimpleCall(_contexts.backend(), gameplayhub::Method::Move, move);
    }
};

class UndoMoveSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit UndoMoveSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::MakeUndoMove()}) {}

private:
    void Execute(const Entities&) override {
        _gameplay.isMakeUndoMove(false);
        while (GameplayEntity* step = GetLastActionEntity(_gameplay)) {
            if (step->hasTurnComplete()) return;
            if (step->hasPass()) return Undo(*step);
            if (step->hasDiceDrop()) return;
            step->Destroy();
        }
    }

    /// The step may choose again.
    void Undo(GameplayEntity& step) {
        const PassComponent& pass = step.pass();
        const bool isPlayer = IsMoveBy(_gameplay, GameplayPlayerType::Player);
        const int checker = isPlayer ? 1 : -1;
        Board board = GetBoard(_gameplay);
        board[pass.To] -= checker;
        board[pass.From] += checker;
        for (const int blot : pass.BlotIndexes) {
            board[blot] = -checker;
            board[isPlayer ? Board::EnemyBarIndex : Board::AllyBarIndex] += checker;
        }
        SetBoard(_gameplay, board);
        RemoveComponentAndNotifyCleanup(step, PassComponent::type);
    }
};

class TurnCompleteSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit TurnCompleteSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::TurnComplete()}) {}

private:
    bool Filter(GameplayEntity&) override {
        return _gameplay.hasMoveOrder() && !IsRoundComplete(_gameplay) && !MatchIs(_gameplay, MatchStatus::Finished);
    }

    void Execute(const Entities&) override {
        const bool wasPlayer = IsMoveBy(_gameplay, GameplayPlayerType::Player);
        _gameplay.ReplaceMoveOrder(wasPlayer ? GameplayPlayerType::Opponent : GameplayPlayerType::Player,
                                   _gameplay.moveOrder().Number + 1);
    }
};

/// The server has the last word.
class RoundCompleteSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit RoundCompleteSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::TurnComplete()}) {}

private:
    bool Filter(GameplayEntity&) override {
        return IsRoundComplete(_gameplay) && MatchIs(_gameplay, MatchStatus::Started);
    }
    void Execute(const Entities&) override { ShowWaiting(_contexts.popup(), true, *this); }
};

}  // namespace

AutoCompleteFeature::AutoCompleteFeature(Contexts& contexts) {
    Add<AutoCompleteSystem>(contexts);
    Add<AutoCompleteByTimerSystem>(contexts);
}

MoveCompleteFeature::MoveCompleteFeature(Contexts& contexts) {
    Add<CheckForPlayerMoveCompleteSystem>(contexts);
    Add<PlayerMoveCompleteSystem>(contexts);
    Add<PlayerTurnCompleteSystem>(contexts);
    Add<UndoMoveSystem>(contexts);
    Add<TurnCompleteSystem>(contexts);
    Add<RoundCompleteSystem>(contexts);
}

}  // namespace game
