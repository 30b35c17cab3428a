/*
 * Answers questions about the board in play, the stakes on it and the stage the match has reached,
 * reading the contexts afresh on each call and changing nothing in them. The functions that need
 * the board get it through LevelEntity or LevelInfo and give null, false or 0 when there is none.
 * The bet functions build on each other: CalculateMaxBet starts from CurrentBet, and
 * PotentialLostValue is capped by CalculateMaxBet.
 */
#include "match/MatchLevel.h"

#include <algorithm>

#include "contexts/BreakTheBoard.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "events/break_the_board/Promotion.h"
#include "gameflow/GameStates.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "match/Turns.h"

namespace game {

// The first entity with a LevelInfo stands for the board; further ones would be ignored.
GameplayEntity* LevelEntity(GameplayContext& gameplay) {
    const auto boards = gameplay.GetGroup(GameplayMatcher::LevelInfo()).entities();
    return boards.size() > 0 ? &boards[0] : nullptr;
}

const LevelInfoComponent* LevelInfo(GameplayContext& gameplay) {
    const GameplayEntity* board = LevelEntity(gameplay);
    return board ? &board->levelInfo() : nullptr;
}

bool IsAgainstTheClockLocation(GameplayContext& gameplay) {
    const LevelInfoComponent* board = LevelInfo(gameplay);
    return board && board->AgainstTheClock;
}

bool IsAchievementsLocation(GameplayContext& gameplay) {
    const LevelInfoComponent* board = LevelInfo(gameplay);
    return board && board->IsAchievements;
}

bool IsBreakTheBoardLocation(Contexts& contexts) {
    const LevelInfoComponent* board = LevelInfo(contexts.gameplay());
    return board && IsBtb(contexts.breakTheBoard(), *board);
}

bool CanDouble(GameplayContext& gameplay) { return gameplay.hasCanDouble() && gameplay.canDouble().IsAllow; }

// The board's own bet is the lower limit: with Bet 100, a CurrBet of 0 gives 100 and a CurrBet of
// 400 gives 400. Without double info the result is 0 even if there is a board.
std::int64_t CurrentBet(GameplayContext& gameplay) {
    const LevelInfoComponent* board = LevelInfo(gameplay);
    return board && gameplay.hasDoubleInfo() ? std::max(gameplay.doubleInfo().CurrBet, board->Bet) : 0;
}

// Until a possible double has been calculated this is the same as the current bet.
std::int64_t DoubledBet(GameplayContext& gameplay) {
    return gameplay.hasPossibleDoubleCalculated() ? gameplay.possibleDoubleCalculated().DoubledBet
                                                  : CurrentBet(gameplay);
}

std::int64_t CalculateMaxBet(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const LevelInfoComponent* board = LevelInfo(gameplay);
    // Both profiles must exist before their coins are read below.
    if (!board || !gameplay.hasDoubleInfo() || !IsPlayerProfileExist(contexts.playerData()) ||
        !IsOpponentProfileExist(contexts.opponentData()))
        return 0;
    // The poorer side sets the limit. With a bet of 200, wallets of 1000 and 300 and a MaxBet of
    // 10000 the result is 500; with a MaxBet of 400 it is 400.
    const std::int64_t smallerWallet = std::min(Coins(contexts.playerData()), Coins(contexts.opponentData()));
    return std::min(CurrentBet(gameplay) + smallerWallet, board->MaxBet);
}

std::int64_t PotentialLostValue(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const LevelInfoComponent* board = LevelInfo(gameplay);
    // Under the Jacoby rule the triple loss counts only after the first double. At a bet of 100
    // and Step 0 that means 100, and 300 without the rule, unless the maximum bet is lower.
    const bool isTripled =
        board && gameplay.hasDoubleInfo() && (!board->IsJacobyRule || gameplay.doubleInfo().Step >= 1);
    return std::min(CalculateMaxBet(contexts), CurrentBet(gameplay) * (isTripled ? 3 : 1));
}

int GetDoublesAmount(std::int64_t minBet, std::int64_t maxBet) {
    if (maxBet <= minBet) return 0;
    // The factor doubles until it reaches or passes maxBet, so 100 and 1000 give 16, not 8. The
    // limit of 64 also ends the loop when minBet is 0 and the product can't grow.
    int factor = 2;
    while (factor < 64 && minBet * factor < maxBet) factor *= 2;
    return factor;
}

bool IsIn(GameplayContext& gameplay, EndMatchState state) {
    return gameplay.hasEndMatchFlow() && gameplay.endMatchFlow().State == state;
}

// Relies on the values of EndMatchState being declared in the order of the steps; a state inserted
// elsewhere changes the answer.
bool PassedState(GameplayContext& gameplay, EndMatchState state) {
    return gameplay.hasEndMatchFlow() && gameplay.endMatchFlow().State > state;
}

bool IsAllowedToPlayNextRound(GameplayContext& gameplay) {
    const GameplayEntity* board = LevelEntity(gameplay);
    return board && !board->isLevelExpired();
}

bool HasPlayerLeft(Contexts& contexts) {
    return IsNotIn(contexts.gameFlow(), GameState::Gameplay) || contexts.gameFlow().hasRestartMatching() ||
           contexts.popup().hasEndMatchBackToLobbyProcess() || contexts.gameplay().hasDoubleOrNothingBet();
}

bool HasOpponentLeftOutsideMatch(GameplayContext& gameplay) {
    return gameplay.isOpponentLeft() && gameplay.hasMatching() &&
           (!gameplay.hasMatch() || (!MatchIs(gameplay, MatchStatus::Started) && !gameplay.hasMatchResult()));
}

// Only a board flagged at the start of the match can give true. After that, a promotion without a
// board id counts as ended, and so does a benchmark with the status BreakTheBoard.
bool HasBreakTheBoardEnded(Contexts& contexts) {
    const GameplayEntity* board = LevelEntity(contexts.gameplay());
    if (!board || !board->isBreakTheBoardLevelOnMatchStart()) return false;
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    return !promotion.hasBoardId() || (promotion.hasCurrentBenchmark() &&
                                       promotion.currentBenchmark().Status == BreakTheBoardStatus::BreakTheBoard);
}

bool ShowPlayAgainButtonInEndGamePopup(Contexts& contexts) {
    const GameplayEntity* board = LevelEntity(contexts.gameplay());
    return board && !board->levelInfo().IsChallenge && !board->isLevelExpired() && !HasBreakTheBoardEnded(contexts) &&
           !contexts.playWithFriends().isPlayWithFriend();
}

}  // namespace game
