/*
 * Translates between the places of the board, which are entities, and a Board of signed numbers.
 * Reading and writing share one sign rule, so a Board can be taken out, changed and put back.
 */
#include "match/GameplayUtils.h"

#include <cstdlib>

#include "contexts/Gameplay.h"
#include "match/Board.h"

namespace game {

static auto Places(GameplayContext& gameplay) { return gameplay.GetGroup(GameplayMatcher::Point()).entities(); }

GameplayEntity* FindPoint(GameplayContext& gameplay, int index) {
    for (GameplayEntity& place : Places(gameplay))
        if (place.index().Value == index) return &place;
    return nullptr;
}

Board GetBoard(GameplayContext& gameplay) {
    Board board;
    for (const GameplayEntity& place : Places(gameplay)) {
        // Three checkers of the player become 3, three of the opponent -3. An empty place gives 0
        // whoever owns it.
        const auto& [owner, count] = place.point();
        board[place.index().Value] = owner == GameplayPlayerType::Player ? count : -count;
    }
    return board;
}

BoardState GetBoardState(GameplayContext& gameplay) { return BoardState(GetBoard(gameplay)); }

void SetBoard(GameplayContext& gameplay, const Board& board) {
    for (GameplayEntity& place : Places(gameplay)) {
        const int value = board[place.index().Value];
        GameplayPlayerType owner = place.point().OwnerType;
        // Bars and trays always belong to their side.
        if (!place.isBar() && !place.isOut())
            owner = value > 0   ? GameplayPlayerType::Player
                    : value < 0 ? GameplayPlayerType::Opponent
                                : GameplayPlayerType::None;
        // Replacing a Point wakes the systems that watch it, such as HighlightPointsSystem, so
        // places that already fit are left alone.
        if (place.point().OwnerType != owner || place.point().ChipsCount != std::abs(value))
            place.ReplacePoint(owner, std::abs(value));
    }
}

}  // namespace game
