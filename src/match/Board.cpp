#include "match/Board.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>

namespace game {

Board::Board(const BoardState& state) {
    for (int i = 0; i < TotalPoints; ++i) (*this)[i] = state.Points.at(i);
    (*this)[AllyBarIndex] = state.BarPlayer;
    (*this)[AllyOutIndex] = state.OffPlayer;
    (*this)[EnemyBarIndex] = -state.BarOpponent;
    (*this)[EnemyOutIndex] = -state.OffOpponent;
}

Board::operator BoardState() const {
    const auto first = _places.begin() + Slot(0);
    return {.BarPlayer = (*this)[AllyBarIndex],
            .OffPlayer = (*this)[AllyOutIndex],
            .BarOpponent = -(*this)[EnemyBarIndex],
            .OffOpponent = -(*this)[EnemyOutIndex],
            .Points = {first, first + TotalPoints}};
}

Board StartBoard() {
    return Board({0, 0, 0, 0, {2, 0, 0, 0, 0, -5, 0, -3, 0, 0, 0, 5, -5, 0, 0, 0, 3, 0, 5, 0, 0, 0, 0, -2}});
}

bool IsValid(const BoardState& state) {
    if (state.Points.size() != Board::TotalPoints) return false;
    const int offPoints[] = {state.BarPlayer, state.OffPlayer, state.BarOpponent, state.OffOpponent};
    if (std::ranges::any_of(offPoints, [](int count) { return count < 0 || count > Board::TotalCheckers; }))
        return false;
    std::int64_t player = state.BarPlayer + state.OffPlayer, opponent = state.BarOpponent + state.OffOpponent;
    for (const std::int64_t count : state.Points) (count > 0 ? player : opponent) += std::abs(count);
    return player <= Board::TotalCheckers && opponent <= Board::TotalCheckers;
}

int CountPips(const Board& board, Side side) {
    int pips = 0;
    for (int way = 0; way < Side::Out; ++way) pips += std::max(side.Count(board, way), 0) * (Side::Out - way);
    return pips;
}

}  // namespace game
