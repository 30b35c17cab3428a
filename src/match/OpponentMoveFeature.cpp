/*
 * Plays the opponent's move back from two lists, passes to undo and passes to show, taking one
 * pass off a list each time a timer completes. Replacing a list triggers the systems again, so the
 * cycle goes on until it is empty; passes to undo go first. When the server's move is known to be
 * complete and all is shown, a last timer leads to Complete, which adopts the server's board, ends
 * the turn and reports ready. A time limit runs under that same timer name, so the turn ends even
 * if showing gets stuck.
 */
#include <algorithm>

#include "app/Features.h"
#include "app/Timers.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/Timers.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/PassFinder.h"
#include "match/PassInfos.h"
#include "match/Turns.h"
#include "util/Logger.h"

namespace game {

static bool HasPassesToShow(GameplayContext& gameplay) {
    return IsMoveBy(gameplay, GameplayPlayerType::Opponent) && gameplay.hasOpponentMove() &&
           !gameplay.opponentMove().Moves.empty();
}

static bool HasPassesToUndo(GameplayContext& gameplay) {
    return IsMoveBy(gameplay, GameplayPlayerType::Opponent) && gameplay.hasOpponentUndoMove() &&
           !gameplay.opponentUndoMove().Moves.empty();
}

/// The whole move is known, and all of it has been shown.
static bool IsAllShown(GameplayContext& gameplay) {
    // An empty list means that everything has been shown; a missing one means that no move has
    // come yet.
    return IsMoveBy(gameplay, GameplayPlayerType::Opponent) && gameplay.isOpponentMoveCanBeCompleted() &&
           gameplay.hasOpponentMove() && gameplay.opponentMove().Moves.empty();
}

static bool HasNothingToRoll(GameplayContext& gameplay) {
    // The dice must still be the last action and be in the state Disabled. Then no DiceDropped
    // will be waited for.
    const GameplayEntity* dice = GetCurrentDice(gameplay);
    return dice && dice == GetLastActionEntity(gameplay) && dice->diceDrop().State == DiceDropState::Disabled &&
           IsAllShown(gameplay);
}

/// The server has started the next turn already.
static bool IsServerAhead(GameplayContext& gameplay) {
    return gameplay.GetGroup(GameplayMatcher::ProcessedStartTurn()).count() > 0;
}

// The list must not be empty, as there would be nothing to erase. The timer systems check that
// before they call PlayNextPass or UndoNextPass.
static std::vector<PassInfo> WithoutFirst(std::vector<PassInfo> passes) {
    passes.erase(passes.begin());
    return passes;
}

static void PlayNextPass(GameplayContext& gameplay) {
    const std::vector<PassInfo> moves = gameplay.opponentMove().Moves;
    // With the last known pass the delay is switched off, so a pass that arrives later starts at
    // once.
    if (moves.size() == 1) gameplay.isPlayFollowingMoveWithDelay(false);
    GameplayEntity* step = GetLastActionEntity(gameplay);
    if (!step) return Log().Warning("Last action not found moveOrder.Number {0}", gameplay.moveOrder().Number);

    const std::vector<Pass>& passes = step->action().AvailablePasses;
    const auto pass = std::ranges::find_if(passes, [&](const Pass& available) {
        // Only passes that use a single die value are compared with the server's, so a longer pass
        // over the same points is not taken by mistake.
        return available.UsedValues.size() == 1 && Serialize(available.From, available.To) == moves[0];
    });
    if (pass != passes.end()) {
        // The pass is copied because the iterator points into the step, which PlayPass may change.
        PlayPass(gameplay, *step, Pass(*pass));
        return gameplay.ReplaceOpponentMove(WithoutFirst(moves));
    }
    // The board that came with the move will do.
    Log().Warning("Wrong opponent move {0}, available: {1}", JoinPasses(moves), JoinPasses(SplitLongPasses(passes)));
    gameplay.ReplaceOpponentMove({});
}

static void UndoNextPass(GameplayContext& gameplay) {
    const std::vector<PassInfo> left = WithoutFirst(gameplay.opponentUndoMove().Moves);
    // Only asks for the undo; UndoMoveSystem takes the pass back.
    gameplay.isMakeUndoMove(true);
    if (left.empty() && !gameplay.isOpponentMoveCanBeCompleted()) gameplay.isPlayFollowingMoveWithDelay(false);
    gameplay.ReplaceOpponentUndoMove(left);
}

/// Time is up while passes are shown. The one that was just played reaches the board first.
static void Hurry(Contexts& contexts) {
    Log().Info("The rest of the opponent's move isn't shown.");
    // If this timer stayed, OpponentMoveCompleteSystem would find it and come back here instead of
    // completing the move.
    CancelTimer(contexts.timers(), TimerName::OpponentMove);
    contexts.gameplay().ReplaceOpponentMove({});
    StartTimer(contexts.timers(), TimerName::OpponentMoveComplete, {});
}

/// Whatever was shown, both ends go on from the same board.
static void TakeBoard(GameplayContext& gameplay) {
    if (!gameplay.hasOpponentBoard()) return;
    // Copied before its component is removed. The removal comes ahead of the checks, so that a
    // rejected board can't turn up again in a later turn.
    const BoardState state = gameplay.opponentBoard().Value;
    gameplay.RemoveOpponentBoard();
    if (!IsValid(state)) return Log().Error("The opponent's move leads to an impossible board.");
    if (Board(state) == GetBoard(gameplay)) return;
    Log().Warning("The server has another board after the opponent's move.");
    SetBoard(gameplay, Board(state));
}

static void Complete(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const GameplayEntity* last = GetLastActionEntity(gameplay);
    // If only step 0 exists, the closing step gets number 1 and is flagged NoAnyPasses. Without
    // any action it gets number 0 and no such flag.
    const int steps = last ? last->action().TurnOrder + 1 : 0;
    TakeBoard(gameplay);
    GameplayEntity& step = AddStep(gameplay, {}, steps);
    step.isNoAnyPasses(steps == 1);
    step.isMoveComplete(true);
    // Keeps a second timer from completing the move again, and triggers
    // OpponentMoveTimeLimitSystem, which cancels the timers that are left.
    gameplay.isOpponentMoveCanBeCompleted(false);
    gameplay.RemoveOpponentMove();
    if (gameplay.hasOpponentUndoMove()) gameplay.RemoveOpponentUndoMove();
    TurnComplete(gameplay);
    SendReady(contexts.backend());
}

/// Shows the opponent's move pass by pass, slowly enough to follow, and tells the server when it has been seen.
void OpponentMoveFeature(ecs::Feature& move, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    TimersContext& timers = contexts.timers();

    // Whatever keeps the move from being shown, the match goes on.
    move.On("OpponentMoveTimeLimitSystem", gameplay, {AddedOrRemoved(GameplayMatcher::OpponentMoveCanBeCompleted())},
            [&] {
                // For the dice, four passes back and four others. The server waits a little longer.
                static constexpr double SecondsToShow = 12;
                // The time limit and the normal end share this timer name, so more than one may be
                // running. One left over could end a later move too early.
                while (GetTimerEntity(timers, TimerName::OpponentMoveComplete))
                    CancelTimer(timers, TimerName::OpponentMoveComplete);
                if (gameplay.isOpponentMoveCanBeCompleted())
                    StartTimer(timers, TimerName::OpponentMoveComplete, TimeSpan::FromSeconds(SecondsToShow));
            });
    // Whoever waits for ReadyToNextMove hears of it, also when it is on already.
    move.On("OpponentMoveStartSystem", gameplay,
            {GameplayMatcher::OpponentMove(), GameplayMatcher::DiceDropped(), GameplayMatcher::OpponentUndoMove()},
            [&] {
                // Passes to undo come first, and the dice must have dropped unless there is
                // nothing to roll.
                if (!IsMoveBy(gameplay, GameplayPlayerType::Opponent) || !gameplay.hasOpponentMove() ||
                    HasPassesToUndo(gameplay) || (!gameplay.isDiceDropped() && !HasNothingToRoll(gameplay)))
                    return;
                gameplay.isReadyToNextMove(false);
                gameplay.isReadyToNextMove(true);
            });

    move.On("StartOpponentMoveTimerSystem", gameplay, {GameplayMatcher::ReadyToNextMove()}, [&] {
        if (!HasPassesToShow(gameplay)) return;
        // Read before the flag is set below: the first pass starts at once, the following ones
        // after a second. If the server is ahead, none of them waits.
        const bool isSlow = gameplay.isPlayFollowingMoveWithDelay() && !IsServerAhead(gameplay);
        gameplay.isReadyToNextMove(false);
        gameplay.isPlayFollowingMoveWithDelay(true);
        StartTimer(timers, TimerName::OpponentMove, TimeSpan::FromSeconds(isSlow ? 1 : 0));
    });
    OnTimer(move, "TakeOpponentMoveSystem", contexts, TimerName::OpponentMove, [&] {
        if (HasPassesToShow(gameplay)) PlayNextPass(gameplay);
    });

    move.On("StartOpponentUndoMoveTimerSystem", gameplay, {GameplayMatcher::OpponentUndoMove()}, [&] {
        if (!HasPassesToUndo(gameplay)) return;
        // The rest of the move is already known or the next turn has begun, so passes are taken
        // back every quarter of a second instead of every second. The first one after a pause has
        // no delay in either case.
        const bool isFast = IsServerAhead(gameplay) || gameplay.isOpponentMoveCanBeCompleted();
        const bool isSlow = gameplay.isPlayFollowingMoveWithDelay();
        gameplay.isPlayFollowingMoveWithDelay(true);
        StartTimer(timers, TimerName::OpponentUndoMove, TimeSpan::FromSeconds(!isSlow ? 0 : isFast ? .25 : 1));
    });
    OnTimer(move, "TakeOpponentUndoMoveSystem", contexts, TimerName::OpponentUndoMove, [&] {
        if (HasPassesToUndo(gameplay)) UndoNextPass(gameplay);
    });

    move.On("OpponentNoAvailableMovesSystem", gameplay, {GameplayMatcher::ReadyToNextMove()}, [&] {
        // If the dice are still on the last step, no pass has followed them. A list of passes to
        // undo, even an empty one, shows that some were played and taken back, so the popup stays
        // away.
        const GameplayEntity* step = GetLastActionEntity(gameplay);
        if (IsAllShown(gameplay) && step && step->hasDiceDrop() && !gameplay.hasOpponentUndoMove())
            gameplay.CreateEntity().isNoAvailableMoves(true);
    });
    move.On("CheckForOpponentMoveCompleteSystem", gameplay,
            {GameplayMatcher::ReadyToNextMove(), GameplayMatcher::OpponentMoveCanBeCompleted()}, [&] {
                // The last pass may be shown before or after the move is declared complete, so
                // both trigger this and both conditions are checked. Clearing the flag keeps the
                // timer from being started twice for the same signal.
                if (!gameplay.isReadyToNextMove() || !IsAllShown(gameplay)) return;
                gameplay.isReadyToNextMove(false);
                StartTimer(timers, TimerName::OpponentMoveComplete,
                           TimeSpan::FromSeconds(IsServerAhead(gameplay) ? 0 : 1));
            });
    OnTimer(move, "OpponentMoveCompleteSystem", contexts, TimerName::OpponentMoveComplete, [&] {
        // The time limit arrives here too, so the state is checked again. Finished is allowed, so
        // that the last move of a match can still be completed.
        if (!IsMoveBy(gameplay, GameplayPlayerType::Opponent) || !gameplay.isOpponentMoveCanBeCompleted() ||
            !(MatchIs(gameplay, MatchStatus::Started) || MatchIs(gameplay, MatchStatus::Finished)))
            return;
        // A running OpponentMove timer means that a pass is still waiting to be shown.
        if (GetTimerEntity(timers, TimerName::OpponentMove)) return Hurry(contexts);
        Complete(contexts);
    });
}

}  // namespace game
