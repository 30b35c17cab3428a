#include "match/GameplayUtils.h"

namespace game {

BoardState GetBoardState(GameplayContext& gameplay) {
    BoardState board;
    board.Points.resize(24);
    for (const GameplayEntity& place : gameplay.GetGroup(GameplayMatcher::Point()).entities()) {
        const auto& [owner, count] = place.point();
        if (owner != GameplayPlayerType::Player && owner != GameplayPlayerType::Opponent) continue;
        const bool isPlayer = owner == GameplayPlayerType::Player;
        if (place.isBar())
            (isPlayer ? board.BarPlayer : board.BarOpponent) = count;
        else if (place.isOut())
            (isPlayer ? board.OffPlayer : board.OffOpponent) = count;
        else
            board.Points.at(place.index().Value) = isPlayer ? count : -count;
    }
    return board;
}

}  // namespace game
