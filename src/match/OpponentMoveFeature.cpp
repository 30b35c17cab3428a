#include "match/OpponentMoveFeature.h"

#include <algorithm>
#include <set>

#include "app/Timers.h"
#include "backend/records/Json.h"
#include "backend/records/MoveInfo.h"
#include "contexts/Backend.h"
#include "contexts/Timers.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/MatchSystem.h"
#include "match/PassFinder.h"
#include "match/PassInfos.h"
#include "match/Turns.h"
#include "popups/Bubbles.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

bool HasPassesToShow(GameplayContext& gameplay) {
    return IsMoveBy(gameplay, GameplayPlayerType::Opponent) && gameplay.hasOpponentMove() &&
           !gameplay.opponentMove().Moves.empty();
}

bool HasPassesToUndo(GameplayContext& gameplay) {
    return IsMoveBy(gameplay, GameplayPlayerType::Opponent) && gameplay.hasOpponentUndoMove() &&
           !gameplay.opponentUndoMove().Moves.empty();
}

std::vector<PassInfo> WithoutFirst(std::vector<PassInfo> passes) {
    passes.erase(passes.begin());
    return passes;
}

/// Whatever keeps the move from being shown, the match goes on.
class OpponentMoveTimeLimitSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit OpponentMoveTimeLimitSystem(Contexts& contexts)
        : MatchSystem(contexts, {AddedOrRemoved(GameplayMatcher::OpponentMoveCanBeCompleted())}) {}

private:
    /// For the dice, four passes back and four others. The server waits a little longer.
    static constexpr double SecondsToShow = 12;

    void Execute(const Entities&) override {
        while (GetTimerEntity(_contexts.timers(), TimerName::OpponentMoveComplete))
            CancelTimer(_contexts.timers(), TimerName::OpponentMoveComplete);
        if (_gameplay.isOpponentMoveCanBeCompleted())
            StartTimer(_contexts.timers(), TimerName::OpponentMoveComplete, TimeSpan::FromSeconds(SecondsToShow));
    }
};

/// Whoever waits for ReadyToNextMove hears of it, also when it is on already.
class OpponentMoveStartSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit OpponentMoveStartSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::OpponentMove(), GameplayMatcher::DiceDropped(),
                                 GameplayMatcher::OpponentUndoMove()}) {}

private:
    bool Filter(GameplayEntity&) override {
        return IsMoveBy(_gameplay, GameplayPlayerType::Opponent) && _gameplay.hasOpponentMove() &&
               !HasPassesToUndo(_gameplay) && (_gameplay.isDiceDropped() || HasNothingToRoll());
    }

    bool HasNothingToRoll() {
        const GameplayEntity* dice = GetCurrentDice(_gameplay);
        return dice && dice == GetLastActionEntity(_gameplay) && dice->diceDrop().State == DiceDropState::Disabled &&
               _gameplay.isOpponentMoveCanBeCompleted() && _gameplay.opponentMove().Moves.empty();
    }

    void Execute(const Entities&) override {
        _gameplay.isReadyToNextMove(false);
        _gameplay.isReadyToNextMove(true);
    }
};

/// Waits before the next pass, unless the server has started the next turn already.
class OpponentTimerSystem : public MatchSystem<GameplayEntity> {
protected:
    using MatchSystem::MatchSystem;

    bool IsServerAhead() { return _gameplay.GetGroup(GameplayMatcher::ProcessedStartTurn()).count() > 0; }
    void Wait(TimerName timer, double seconds) {
        StartTimer(_contexts.timers(), timer, TimeSpan::FromSeconds(seconds));
    }
};

class StartOpponentMoveTimerSystem final : public OpponentTimerSystem {
public:
    explicit StartOpponentMoveTimerSystem(Contexts& contexts)
        : OpponentTimerSystem(contexts, {GameplayMatcher::ReadyToNextMove()}) {}

private:
    bool Filter(GameplayEntity&) override { return _gameplay.isReadyToNextMove() && HasPassesToShow(_gameplay); }

    void Execute(const Entities&) override {
        const bool isSlow = _gameplay.isPlayFollowingMoveWithDelay() && !IsServerAhead();
        _gameplay.isReadyToNextMove(false);
        _gameplay.isPlayFollowingMoveWithDelay(true);
        Wait(TimerName::OpponentMove, isSlow ? 1 : 0);
    }
};

class TakeOpponentMoveSystem final : public MatchTimerSystem {
public:
    explicit TakeOpponentMoveSystem(Contexts& contexts) : MatchTimerSystem(contexts, TimerName::OpponentMove) {}

private:
    bool Matters() override { return HasPassesToShow(_gameplay); }

    void OnCompleted() override {
        const std::vector<PassInfo> moves = _gameplay.opponentMove().Moves;
        if (moves.size() == 1) _gameplay.isPlayFollowingMoveWithDelay(false);
        GameplayEntity* step = GetLastActionEntity(_gameplay);
        if (!step) return Log().Warning("Last action not found moveOrder.Number {0}", _gameplay.moveOrder().Number);

        const std::vector<Pass>& passes = step->action().AvailablePasses;
        const auto pass = std::ranges::find_if(passes, [&](const Pass& available) {
            return available.UsedValues.size() == 1 && Serialize(available.From, available.To) == moves[0];
        });
        if (pass != passes.end()) {
            PlayPass(_gameplay, *step, Pass(*pass));
            return _gameplay.ReplaceOpponentMove(WithoutFirst(moves));
        }
        // The board that came with the move will do.
        Log().Warning("Wrong opponent move {0}, available: {1}", JoinPasses(moves),
                      JoinPasses(SplitLongPasses(passes)));
        _gameplay.ReplaceOpponentMove({});
    }
};

class StartOpponentUndoMoveTimerSystem final : public OpponentTimerSystem {
public:
    explicit StartOpponentUndoMoveTimerSystem(Contexts& contexts)
        : OpponentTimerSystem(contexts, {GameplayMatcher::OpponentUndoMove()}) {}

private:
    bool Filter(GameplayEntity&) override { return HasPassesToUndo(_gameplay); }

    void Execute(const Entities&) override {
        const bool isFast = IsServerAhead() || _gameplay.isOpponentMoveCanBeCompleted();
        const bool isSlow = _gameplay.isPlayFollowingMoveWithDelay();
        _gameplay.isPlayFollowingMoveWithDelay(true);
        Wait(TimerName::OpponentUndoMove, !isSlow ? 0 : isFast ? .25 : 1);
    }
};

class TakeOpponentUndoMoveSystem final : public MatchTimerSystem {
public:
    explicit TakeOpponentUndoMoveSystem(Contexts& contexts) : MatchTimerSystem(contexts, TimerName::OpponentUndoMove) {}

private:
    bool Matters() override { return HasPassesToUndo(_gameplay); }

    void OnCompleted() override {
        const std::vector<PassInfo> left = WithoutFirst(_gameplay.opponentUndoMove().Moves);
        _gameplay.isMakeUndoMove(true);
        if (left.empty() && !_gameplay.isOpponentMoveCanBeCompleted()) _gameplay.isPlayFollowingMoveWithDelay(false);
        _gameplay.ReplaceOpponentUndoMove(left);
    }
};

class OpponentNoAvailableMovesSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit OpponentNoAvailableMovesSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::ReadyToNextMove()}) {}

private:
    bool Filter(GameplayEntity&) override {
        const GameplayEntity* step = GetLastActionEntity(_gameplay);
        return _gameplay.isReadyToNextMove() && IsMoveBy(_gameplay, GameplayPlayerType::Opponent) && step &&
               step->hasDiceDrop() && !_gameplay.hasOpponentUndoMove() && _gameplay.hasOpponentMove() &&
               _gameplay.opponentMove().Moves.empty() && _gameplay.isOpponentMoveCanBeCompleted();
    }

    void Execute(const Entities&) override { _gameplay.CreateEntity().isNoAvailableMoves(true); }
};

class CheckForOpponentMoveCompleteSystem final : public OpponentTimerSystem {
public:
    explicit CheckForOpponentMoveCompleteSystem(Contexts& contexts)
        : OpponentTimerSystem(contexts,
                              {GameplayMatcher::ReadyToNextMove(), GameplayMatcher::OpponentMoveCanBeCompleted()}) {}

private:
    bool Filter(GameplayEntity&) override {
        return IsMoveBy(_gameplay, GameplayPlayerType::Opponent) && _gameplay.isReadyToNextMove() &&
               _gameplay.isOpponentMoveCanBeCompleted() && _gameplay.hasOpponentMove() &&
               _gameplay.opponentMove().Moves.empty();
    }

    void Execute(const Entities&) override {
        _gameplay.isReadyToNextMove(false);
        Wait(TimerName::OpponentMoveComplete, IsServerAhead() ? 0 : 1);
    }
};

class OpponentMoveCompleteSystem final : public MatchTimerSystem {
public:
    explicit OpponentMoveCompleteSystem(Contexts& contexts)
        : MatchTimerSystem(contexts, TimerName::OpponentMoveComplete) {}

private:
    bool Matters() override {
        return IsMoveBy(_gameplay, GameplayPlayerType::Opponent) && _gameplay.isOpponentMoveCanBeCompleted() &&
               (MatchIs(_gameplay, MatchStatus::Started) || MatchIs(_gameplay, MatchStatus::Finished));
    }

    void OnCompleted() override {
        if (GetTimerEntity(_contexts.timers(), TimerName::OpponentMove)) return Hurry();
        const GameplayEntity* last = GetLastActionEntity(_gameplay);
        const int steps = last ? last->action().TurnOrder + 1 : 0;
        TakeBoard();
        GameplayEntity& step = AddStep(_gameplay, {}, steps);
        step.isNoAnyPasses(steps == 1);
        step.isMoveComplete(true);
        _gameplay.isOpponentMoveCanBeCompleted(false);
        _gameplay.RemoveOpponentMove();
        if (_gameplay.hasOpponentUndoMove()) _gameplay.RemoveOpponentUndoMove();
        TurnComplete(_gameplay, *this);
        SendReady(_contexts.backend());
    }

    /// Time is up while passes are shown. The one that was just played reaches the board first.
    void Hurry() {
        Log().Info("The rest of the opponent's move isn't shown.");
        CancelTimer(_contexts.timers(), TimerName::OpponentMove);
        _gameplay.ReplaceOpponentMove({});
        StartTimer(_contexts.timers(), TimerName::OpponentMoveComplete, {});
    }

    /// Whatever was shown, both ends go on from the same board.
    void TakeBoard() {
        if (!_gameplay.hasOpponentBoard()) return;
        const BoardState state = _gameplay.opponentBoard().Value;
        _gameplay.RemoveOpponentBoard();
        if (!IsValid(state)) return Log().Error("The opponent's move leads to an impossible board.");
        if (Board(state) == GetBoard(_gameplay)) return;
        Log().Warning("The server has another board after the opponent's move.");
        SetBoard(_gameplay, Board(state));
    }
};

class OpponentSrMoveHandleSystem final : public MatchSystem<BackendEntity> {
public:
    explicit OpponentSrMoveHandleSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::OnOpponentMove()}) {}

private:
    bool Filter(BackendEntity& event) override {
        return event.hasOnOpponentMove() && MatchIs(_gameplay, MatchStatus::Started) && IsOpponentsTurn(_gameplay);
    }

    void Execute(const Entities& events) override {
        for (const BackendEntity& event : events) Take(event.onOpponentMove());
    }

    void Take(const OnOpponentMoveComponent& move) {
        GameplayEntity* dice = GetCurrentDice(_gameplay);
        if (!dice) return Log().Error("The opponent has moved before its turn.");
        const std::int64_t match = _gameplay.match().Id;
        if (std::exchange(_match, match) != match) _taken.clear();
        const bool isNew = _taken.insert(WriteJson(MoveInfo{move.Moves, move.Board})).second;
        if (!FindRoll(*dice, move) && (dice->diceDrop().State != DiceDropState::Dropped || !isNew))
            return Log().Warning("An old move of the opponent's has come again.");
        _gameplay.ReplaceOpponentBoard(move.Board);
        _gameplay.isOpponentMoveCanBeCompleted(true);
        if (!_gameplay.hasOpponentPassesPreview()) return _gameplay.ReplaceOpponentMove(move.Moves);

        const bool isCorrect = IsAsSeen(move.Moves);
        _gameplay.RemoveOpponentPassesPreview();
        if (!_gameplay.hasOpponentMove()) _gameplay.ReplaceOpponentMove({});
        _gameplay.isReadyToNextMove(isCorrect);
        if (!isCorrect) PlayAgain(move.Moves);
    }

    /// The server tells the roll first. If that was lost or an old one came again, the move shows what it was.
    bool FindRoll(GameplayEntity& dice, const OnOpponentMoveComponent& move) {
        if (!IsValid(move.Board)) return false;
        const Board before = GetBoard(_gameplay), after(move.Board);
        if (move.Moves.empty()) return after == before;
        const auto [state, die1, die2] = dice.diceDrop();
        if (state == DiceDropState::Dropped &&
            Follow(before, ValuesOfRoll(die1, die2), move.Moves, GameplayPlayerType::Opponent) == after)
            return true;
        for (int first = 1; first <= 6; ++first)
            for (int second = 1; second <= first; ++second) {
                if (Follow(before, ValuesOfRoll(first, second), move.Moves, GameplayPlayerType::Opponent) != after)
                    continue;
                SetRoll(dice, first, second);
                return true;
            }
        return false;
    }

    /// The passes seen before are the whole move, and all of them are on the board or on their way there.
    bool IsAsSeen(const std::vector<PassInfo>& moves) {
        std::vector<PassInfo> seen = _gameplay.opponentPassesPreview().Value;
        std::ranges::reverse(seen);
        std::vector<PassInfo> known = GetPassesOfCurrentMove(_gameplay);
        if (_gameplay.hasOpponentMove()) known = Joined(known, _gameplay.opponentMove().Moves);
        return seen == moves && seen == known;
    }

    void PlayAgain(const std::vector<PassInfo>& moves) {
        ShowInfoBubble(_contexts.popup(), "Board synchronization");
        std::vector<PassInfo> shown = GetPassesOfCurrentMove(_gameplay);
        std::ranges::reverse(shown);
        _gameplay.ReplaceOpponentUndoMove(std::move(shown));
        _gameplay.ReplaceOpponentMove(moves);
    }

    /// The moves of this match so far.
    std::set<std::string> _taken;
    std::int64_t _match = 0;
};

}  // namespace

OpponentMoveFeature::OpponentMoveFeature(Contexts& contexts) {
    Add<OpponentMoveTimeLimitSystem>(contexts);
    Add<OpponentMoveStartSystem>(contexts);
    Add<StartOpponentMoveTimerSystem>(contexts);
    Add<TakeOpponentMoveSystem>(contexts);
    Add<StartOpponentUndoMoveTimerSystem>(contexts);
    Add<TakeOpponentUndoMoveSystem>(contexts);
    Add<OpponentNoAvailableMovesSystem>(contexts);
    Add<CheckForOpponentMoveCompleteSystem>(contexts);
    Add<OpponentMoveCompleteSystem>(contexts);
}

OpponentMoveFeatureSr::OpponentMoveFeatureSr(Contexts& contexts) { Add<OpponentSrMoveHandleSystem>(contexts); }

}  // namespace game
