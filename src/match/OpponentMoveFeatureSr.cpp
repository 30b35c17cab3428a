/*
 * Checks each whole move reported for the opponent against the dice and the board, and hands it on
 * to be played. Take drops an old move that comes again, then compares the rest with the passes
 * previewed so far. If they differ, PlayAgain has the shown passes undone and the whole move
 * played. TakenMoves is kept in the feature, so it lasts from one event to the next.
 */
#include <algorithm>
#include <set>

#include "app/Features.h"
#include "backend/records/Json.h"
#include "backend/records/MoveInfo.h"
#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/PassFinder.h"
#include "match/PassInfos.h"
#include "match/Turns.h"
#include "popups/Bubbles.h"
#include "util/Logger.h"

namespace game {
namespace {

/// The opponent's moves of this match so far.
struct TakenMoves {
    std::int64_t Match = 0;
    std::set<std::string> Moves;
};

}  // namespace

// A different match empties the set first, so a move from an earlier match doesn't count as known.
// Passes and resulting board are compared together, as JSON.
static bool IsNew(TakenMoves& taken, std::int64_t match, const OnOpponentMoveComponent& move) {
    if (std::exchange(taken.Match, match) != match) taken.Moves.clear();
    return taken.Moves.insert(WriteJson(MoveInfo{move.Moves, move.Board})).second;
}

/// The server tells the roll first. If that was lost or an old one came again, the move shows what it was.
static bool FindRoll(GameplayContext& gameplay, GameplayEntity& dice, const OnOpponentMoveComponent& move) {
    if (!IsValid(move.Board)) return false;
    const Board before = GetBoard(gameplay), after(move.Board);
    // Without passes there is nothing to try rolls on, so only an unchanged board fits.
    if (move.Moves.empty()) return after == before;
    const auto [state, die1, die2] = dice.diceDrop();
    if (state == DiceDropState::Dropped &&
        Follow(before, ValuesOfRoll(die1, die2), move.Moves, GameplayPlayerType::Opponent) == after)
        return true;
    // The order of the dice makes no difference, so 21 pairs are enough: 1-1, 2-1, 2-2, 3-1 and so
    // on.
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
static bool IsAsSeen(GameplayContext& gameplay, const std::vector<PassInfo>& moves) {
    std::vector<PassInfo> seen = gameplay.opponentPassesPreview().Value;
    // The preview holds the latest pass first, the move the earliest.
    std::ranges::reverse(seen);
    std::vector<PassInfo> known = GetPassesOfCurrentMove(gameplay);
    if (gameplay.hasOpponentMove()) known = Joined(known, gameplay.opponentMove().Moves);
    return seen == moves && seen == known;
}

static void PlayAgain(Contexts& contexts, const std::vector<PassInfo>& moves) {
    GameplayContext& gameplay = contexts.gameplay();
    ShowInfoBubble(contexts.popup(), "Board synchronization");
    std::vector<PassInfo> shown = GetPassesOfCurrentMove(gameplay);
    // The last pass has to be undone first.
    std::ranges::reverse(shown);
    gameplay.ReplaceOpponentUndoMove(std::move(shown));
    gameplay.ReplaceOpponentMove(moves);
}

static void Take(Contexts& contexts, const OnOpponentMoveComponent& move, TakenMoves& taken) {
    GameplayContext& gameplay = contexts.gameplay();
    GameplayEntity* dice = GetCurrentDice(gameplay);
    if (!dice) return Log().Error("OpponentMove was received before dice were rolled!");
    // Done before the test below, where || could skip it and leave the move unremembered.
    const bool isNew = IsNew(taken, gameplay.match().Id, move);
    // A move that fits no roll is still taken if it is new and the dice have dropped.
    if (!FindRoll(gameplay, *dice, move) && (dice->diceDrop().State != DiceDropState::Dropped || !isNew))
        return Log().Warning("An old move of the opponent's has come again.");
    gameplay.ReplaceOpponentBoard(move.Board);
    gameplay.isOpponentMoveCanBeCompleted(true);
    if (!gameplay.hasOpponentPassesPreview()) return gameplay.ReplaceOpponentMove(move.Moves);

    // Reads the preview, so it has to come before the removal.
    const bool isCorrect = IsAsSeen(gameplay, move.Moves);
    gameplay.RemoveOpponentPassesPreview();
    if (!gameplay.hasOpponentMove()) gameplay.ReplaceOpponentMove({});
    gameplay.isReadyToNextMove(isCorrect);
    if (!isCorrect) PlayAgain(contexts, move.Moves);
}

/// Takes in the opponent's whole move. It has the last word over the passes seen before.
void OpponentMoveFeatureSr(ecs::Feature& moves, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    auto& taken = moves.Keep<TakenMoves>();

    moves.On("OpponentSrMoveHandleSystem", contexts.backend(), {BackendMatcher::OnOpponentMove()},
             [&](const BackendEntity& event) {
                 if (MatchIs(gameplay, MatchStatus::Started) && IsOpponentsTurn(gameplay))
                     Take(contexts, event.onOpponentMove(), taken);
             });
}

}  // namespace game
