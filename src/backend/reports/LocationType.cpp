/*
 * Turns a board into the word that events use for it. The first test that fits wins, so their
 * order decides for a board that fits several.
 */
#include "backend/reports/LocationType.h"

#include "backend/LocationTypeEnum.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"

namespace game {

std::string LocationType(Contexts& contexts, const std::string& index, const LevelInfoComponent* board) {
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    // Needs only the index, so it comes before the null check.
    if (promotion.hasBoardId() && promotion.boardId().Value == index) return "break_the_board";
    if (!board) return "location";
    if (board->AgainstTheClock) return "against_the_clock";
    if (board->IsChallenge) return "challenge";
    if (board->IsAchievements) return "achievements";
    return board->Type == LocationTypeEnum::BlackJack ? "casino_BJ" : "location";
}

}  // namespace game
