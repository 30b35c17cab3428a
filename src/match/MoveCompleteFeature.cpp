/*
 * Brings the player's move to its end, sends it, and passes the turn from one side to the other.
 * When the last step has no passes left, a timer adds a closing step marked MoveComplete. A later
 * TurnComplete sends the move and switches the move order. Undo walks back over the steps of the
 * current turn and restores the board for whichever side is moving.
 */
#include "app/EntityExtentions.h"
#include "app/Features.h"
#include "app/Timers.h"
#include "backend/hubs/HubCalls.h"
#include "backend/records/MoveInfo.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/Turns.h"
#include "popups/CommonPopups.h"

namespace game {

/// The player sees the dice and has nothing left to play.
static bool IsPlayerMoveOver(GameplayContext& gameplay) {
    // The closing step has no passes either; its MoveComplete flag keeps it from being closed once
    // more.
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    return gameplay.hasMatch() && IsMoveBy(gameplay, GameplayPlayerType::Player) && gameplay.isShowDiceDrop() && step &&
           step->action().AvailablePasses.empty() && !step->isMoveComplete();
}

/// A turn in which somebody has doubled has no move.
static bool HasMove(GameplayContext& gameplay) {
    return gameplay.hasDoubleInfo() && gameplay.doubleInfo().Status == DoubleStatus::Successful;
}

static void SendMove(Contexts& contexts, GameplayEntity& step) {
    GameplayContext& gameplay = contexts.gameplay();
    // The player may have been faster than the timer.
    CancelTimer(contexts.timers(), TimerName::TurnAutoComplete);
    step.isWaitForStepAccepted(false);
    const MoveInfo move{GetPassesOfCurrentMove(gameplay), GetBoardState(gameplay)};
    // An empty move is still sent. The flag on the step makes NoAvailableMovesPopupSystem tell the
    // player.
    if (move.Moves.empty()) step.isNoAvailableMoves(true);
    MakeSimpleCall(contexts.backend(), gameplayhub::Method::Move, move);
}

/// The step may choose again.
static void Undo(GameplayContext& gameplay, GameplayEntity& step) {
    const PassComponent& pass = step.pass();
    const bool isPlayer = IsMoveBy(gameplay, GameplayPlayerType::Player);
    // The player's checkers count as positive, the opponent's as negative, on the points and on
    // the bars alike.
    const int checker = isPlayer ? 1 : -1;
    Board board = GetBoard(gameplay);
    board[pass.To] -= checker;
    board[pass.From] += checker;
    for (const int blot : pass.BlotIndexes) {
        // This must follow the subtraction above. If the player hit on point 5, the point goes
        // from 1 to 0 and then to -1; the other way round it would end at -2.
        board[blot] = -checker;
        board[isPlayer ? Board::EnemyBarIndex : Board::AllyBarIndex] += checker;
    }
    SetBoard(gameplay, board);
    RemoveComponentAndNotifyCleanup(step, PassComponent::type);
}

static void UndoLastPass(GameplayContext& gameplay) {
    // Steps without a pass are destroyed until one with a pass is found, and only that pass is
    // taken back. TurnComplete marks the previous turn, which must stay. The pass is checked
    // before the dice because the step with the dice can hold the first pass.
    while (GameplayEntity* step = GetLastActionEntity(gameplay)) {
        if (step->hasTurnComplete()) return;
        if (step->hasPass()) return Undo(gameplay, *step);
        if (step->hasDiceDrop()) return;
        step->Destroy();
    }
}

/// Ends the player's move, sends it to the server and hands the turn on; takes passes of either side back.
void MoveCompleteFeature(ecs::Feature& move, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    // Either the step or the dice may come last, so both trigger the check.
    move.On("CheckForPlayerMoveCompleteSystem", gameplay, {GameplayMatcher::Action(), GameplayMatcher::ShowDiceDrop()},
            [&] {
                if (!IsPlayerMoveOver(gameplay)) return;
                // At TurnOrder 0 nothing has been played, so the dice stay in view for 1.2
                // seconds; otherwise the move ends without delay.
                const bool hasPlayed = GetLastActionEntity(gameplay)->action().TurnOrder > 0;
                StartTimer(contexts.timers(), TimerName::PlayerMoveComplete,
                           TimeSpan::FromSeconds(hasPlayed ? 0 : 1.2));
            });
    OnTimer(move, "PlayerMoveCompleteSystem", contexts, TimerName::PlayerMoveComplete, [&] {
        // The state may have changed while the timer ran, for example through an undo.
        if (!IsPlayerMoveOver(gameplay)) return;
        const int last = GetLastActionEntity(gameplay)->action().TurnOrder;
        AddStep(gameplay, {}, last + 1).isMoveComplete(true);
    });
    // Has to run before TurnCompleteSystem: once the order has switched it is no longer the
    // player's move, and nothing would be sent.
    move.On("PlayerTurnCompleteSystem", gameplay, {GameplayMatcher::TurnComplete()}, [&](GameplayEntity& step) {
        if (IsMoveBy(gameplay, GameplayPlayerType::Player) && HasMove(gameplay)) SendMove(contexts, step);
    });
    move.On("UndoMoveSystem", gameplay, {GameplayMatcher::MakeUndoMove()}, [&] {
        // Cleared first, so that the next request triggers the system again.
        gameplay.isMakeUndoMove(false);
        UndoLastPass(gameplay);
    });
    move.On("TurnCompleteSystem", gameplay, {GameplayMatcher::TurnComplete()}, [&] {
        // After a complete round or a finished match the order stays as it is. Otherwise the side
        // changes and the number grows, for example from Player 3 to Opponent 4.
        if (!gameplay.hasMoveOrder() || IsRoundComplete(gameplay) || MatchIs(gameplay, MatchStatus::Finished)) return;
        const auto [player, number] = gameplay.moveOrder();
        gameplay.ReplaceMoveOrder(
            player == GameplayPlayerType::Player ? GameplayPlayerType::Opponent : GameplayPlayerType::Player,
            number + 1);
    });
    // The server has the last word.
    move.On("RoundCompleteSystem", gameplay, {GameplayMatcher::TurnComplete()}, [&] {
        if (IsRoundComplete(gameplay) && MatchIs(gameplay, MatchStatus::Started)) ShowWaiting(contexts.popup(), true);
    });
}

}  // namespace game
