/*
 * Turns the server's turn announcements into TurnStart components at the right moment. TakeTurn
 * stores an announcement as ProcessedStartTurn, and StartTurn opens it once the turn before is
 * complete and the move order names its player. The resulting TurnStart lets OfferRoll decide
 * whether the dice are disabled, ready to roll, or the turn ends without a roll. CheckTime runs
 * beside this and just logs.
 */
#include <algorithm>

#include "app/Features.h"
#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "ecs/Json.h"
#include "gameflow/GameStates.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "util/Logger.h"

namespace game {

/// Turns that the server has announced and that haven't begun.
static auto WaitingTurns(GameplayContext& gameplay) {
    return gameplay.GetGroup(GameplayMatcher::ProcessedStartTurn()).entities();
}

// A turn that has begun is recognized by its time alone, a waiting one by time and player. Either
// match makes the announcement a duplicate.
static bool IsKnown(GameplayContext& gameplay, std::int64_t timestamp, GameplayPlayerType player) {
    for (const GameplayEntity& turn : gameplay.GetGroup(GameplayMatcher::TurnStart()).entities())
        if (turn.turnStart().Time == timestamp) return true;
    return std::ranges::any_of(WaitingTurns(gameplay), [&](const GameplayEntity& turn) {
        return turn.processedStartTurn().Timestamp == timestamp && turn.processedStartTurn().Player == player;
    });
}

// Timeout is a point in time, so the difference to Timestamp is what the turn lasts: 1000 and
// 31000 give 30000. Unknown players and duplicates are logged and make no entity.
static void TakeTurn(Contexts& contexts, const OnTurnStartComponent& turn) {
    GameplayContext& gameplay = contexts.gameplay();
    const GameplayPlayerType player = GetPlayerType(contexts.gameInfo(), turn.UserId);
    if (player == GameplayPlayerType::None)
        Log().Warning("Turn start has been received with userId {0} but this player {0} not found!", turn.UserId);
    else if (IsKnown(gameplay, turn.Timestamp, player))
        Log().Error("Received turn was determined as duplicate!");
    else
        gameplay.CreateEntity().AddProcessedStartTurn(turn.Timestamp, turn.Timeout - turn.Timestamp, player);
}

// Meant to work in a half-built state as well: without a match the id is 0 and the status Started,
// without a player the id is "0".
static std::string Report(Contexts& contexts, const LevelInfoComponent& board) {
    GameplayContext& gameplay = contexts.gameplay();
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    const bool hasMatch = gameplay.hasMatch();
    return ecs::JsonObject({
        {"MatchId", ecs::ToJson(hasMatch ? gameplay.match().Id : 0)},
        {"MatchStatus", ecs::ToJson(static_cast<int>(hasMatch ? gameplay.match().Status : MatchStatus::Started))},
        {"PlayerId", ecs::ToJson(std::to_string(player ? player->playerInfo().Id : 0))},
        {"DoubleStep", ecs::ToJson(gameplay.hasDoubleInfo() ? gameplay.doubleInfo().Step : 0)},
        {"LevelId", ecs::ToJson(board.Index)},
        {"LevelName", ecs::ToJson(board.Name)},
        {"IsChallenge", ecs::ToJson(board.IsChallenge)},
        {"IsAchievementsLocation", ecs::ToJson(board.IsAchievements)},
        {"IsSpecial", ecs::ToJson(board.IsSpecial)},
        {"LocationBet", ecs::ToJson(board.Bet)},
        {"LocationMaxBet", ecs::ToJson(board.MaxBet)},
    });
}

static void CheckTime(Contexts& contexts, const OnTurnStartComponent& turn) {
    const LevelInfoComponent* board = LevelInfo(contexts.gameplay());
    if (!board) return Log().Error("TurnStart has been received but no levelInfo exist!");
    const TimeSpan time{turn.Timeout - turn.Timestamp};
    // More time than the board's config grants is accepted, less is logged: 25 seconds against 30
    // is an error, 35 isn't. Boards against the clock are left out of the comparison.
    if (!board->AgainstTheClock && time < board->TimeForMove)
        Log().Error(
            "Server's time to move doesn't correspond to location config! Server's time: {0} smaller than time of "
            "location's config: {1} match data: {2}",
            time.totalSeconds(), board->TimeForMove.totalSeconds(), Report(contexts, *board));
}

/// Whether the turn before is over.
static bool IsNextTurnDue(GameplayContext& gameplay) {
    if (!gameplay.hasMoveOrder()) return false;
    const int number = gameplay.moveOrder().Number;
    // The first turn has none before it. Later the turn with the number one lower must be
    // complete: number 5 waits for a TurnComplete with move order 4.
    return number == MoveOrderComponent::StartValue ||
           std::ranges::any_of(
               gameplay.GetGroup(GameplayMatcher::TurnComplete()).entities(),
               [number](const GameplayEntity& step) { return step.turnComplete().MoveOrder == number - 1; });
}

/// What was announced before the turn is over: a double that has been answered already.
static void StartTurn(GameplayContext& gameplay) {
    const auto waiting = WaitingTurns(gameplay);
    // Leaving here keeps the announcements, so the next change of ProcessedStartTurn or MoveOrder
    // tries them again.
    if (waiting.size() == 0 || !IsNextTurnDue(gameplay)) return;
    const int number = gameplay.moveOrder().Number;
    // The opponent's clock may begin anew: after a double that they had to answer in their own turn.
    GameplayEntity* current = FindTurnStart(gameplay);
    // The player's running turn isn't replaced by a new announcement, which goes on waiting.
    // Otherwise their clock would start anew in the middle of the turn.
    if (current && IsMoveBy(gameplay, GameplayPlayerType::Player)) return;
    // After a match has been taken up again, the server knows whose turn it is.
    if (number == MoveOrderComponent::StartValue && !current)
        gameplay.ReplaceMoveOrder(waiting[0].processedStartTurn().Player, number);
    const auto isNext = [&](const GameplayEntity& turn) {
        return IsMoveBy(gameplay, turn.processedStartTurn().Player);
    };
    // If no announcement fits the side to move, none is destroyed. They may fit after the next
    // change of the move order.
    if (std::ranges::none_of(waiting, isNext)) return;
    // Takes the first announcement for the side to move and drops those in front of it as
    // outdated. With opponent, player waiting and the player to move, the first is destroyed and
    // the second begins; any behind it stay.
    for (GameplayEntity& turn : waiting) {
        // The values are copied out before Destroy, because the component goes with the entity.
        const auto [timestamp, remaining, player] = turn.processedStartTurn();
        turn.Destroy();
        if (!IsMoveBy(gameplay, player)) continue;
        Log().Debug("Turn started by player: {0} moveOrder: {1}", player, number);
        (current ? *current : gameplay.CreateEntity()).ReplaceTurnStart(timestamp, remaining, number);
        return;
    }
}

/// Not with a checker on the bar before six closed points.
static bool IsAnyPassAvailable(const Board& board) {
    // With no checker on the bar the closed points don't matter here, and the roll is offered.
    if (board[Board::AllyBarIndex] == 0) return true;
    for (int point = 0; point < 6; ++point)
        if (board[point] > -2) return true;
    return false;
}

// The order of the cases counts. An open double or the opponent's turn disables the dice before
// the board is looked at, and a blocked player's turn is completed without a roll. If dice are
// there already, nothing is offered, so a turn that starts again doesn't lead to a second roll.
static void OfferRoll(GameplayContext& gameplay) {
    if (!gameplay.hasDoubleInfo()) return Log().Error("Attempt to get DoubleInfo but it is missing");
    if (gameplay.doubleInfo().Status != DoubleStatus::Successful || IsMoveBy(gameplay, GameplayPlayerType::Opponent))
        gameplay.isMakeDiceDisabled(true);
    else if (!IsAnyPassAvailable(GetBoard(gameplay)))
        TurnComplete(gameplay);
    else if (!GetCurrentDice(gameplay))
        gameplay.isMakeDiceReadyToRoll(true);
}

/// Opens each turn that the server announces once the turn before it is over, and finds out whether the player may
/// roll.
void TurnStartFeature(ecs::Feature& turns, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    turns.On("TurnStartSrProcessingSystem", contexts.backend(), {BackendMatcher::OnTurnStart()},
             [&](const BackendEntity& event) { TakeTurn(contexts, event.onTurnStart()); });
    // Independent of the rule above: a turn whose time is too short is logged but still begins.
    turns.On("TurnStartValidateSystem", contexts.backend(), {BackendMatcher::OnTurnStart()},
             [&](const BackendEntity& event) { CheckTime(contexts, event.onTurnStart()); });
    // The announcement can come before or after the change of the move order, so both trigger the
    // attempt.
    turns.On("TurnStartSystem", gameplay, {GameplayMatcher::ProcessedStartTurn(), GameplayMatcher::MoveOrder()},
             [&] { StartTurn(gameplay); });
    // A TurnStart that is replaced on the same entity comes through here too, as after a double in
    // the opponent's turn. Outside a started match or the gameplay state no roll is offered.
    turns.On("CheckForRollAbilitySystem", gameplay, {GameplayMatcher::TurnStart()}, [&] {
        if (MatchIs(gameplay, MatchStatus::Started) && IsIn(contexts.gameFlow(), GameState::Gameplay))
            OfferRoll(gameplay);
    });
}

}  // namespace game
