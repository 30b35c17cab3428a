#pragma once

#include <array>
#include <compare>

#include "backend/records/BoardState.h"
#include "match/GameplayPlayerType.h"

namespace game {

/// The checkers on all 28 places, told by their indexes: the player's count positive, the opponent's negative. The
/// player goes up from its bar (-1) through the points 0..23 to its tray (100), the opponent down from 24 to 101.
class Board {
public:
    static constexpr int AllyBarIndex = -1, EnemyBarIndex = 24;
    static constexpr int AllyOutIndex = 100, EnemyOutIndex = 101;
    static constexpr int TotalPoints = 24, TotalCheckers = 15;

    Board() = default;
    explicit Board(const BoardState& state);
    explicit operator BoardState() const;

    int& operator[](int index) { return _places[Slot(index)]; }
    int operator[](int index) const { return _places[Slot(index)]; }

    friend auto operator<=>(const Board&, const Board&) = default;

private:
    static constexpr int Slot(int index) { return index < AllyOutIndex ? index + 1 : index - AllyOutIndex + 26; }

    std::array<int, TotalPoints + 4> _places{};
};

/// A side counts places along its own way: 0 is its bar, 1..24 are the points, its home from 19 on, and 25 is its tray.
class Side {
public:
    static constexpr int Home = 19, Out = 25;

    Side(GameplayPlayerType type) : _isPlayer(type == GameplayPlayerType::Player) {}

    Side Other() const { return Side(_isPlayer ? GameplayPlayerType::Opponent : GameplayPlayerType::Player); }
    int Sign() const { return _isPlayer ? 1 : -1; }

    int Index(int way) const {
        if (way == Out) return _isPlayer ? Board::AllyOutIndex : Board::EnemyOutIndex;
        return _isPlayer ? way - 1 : Board::TotalPoints - way;
    }
    int Way(int index) const {
        if (index >= Board::AllyOutIndex) return Out;
        return _isPlayer ? index + 1 : Board::TotalPoints - index;
    }

    /// Its checkers there, or less than none if the other side's stand there.
    int Count(const Board& board, int way) const { return board[Index(way)] * Sign(); }
    /// Where its last checker is.
    int Rearmost(const Board& board) const {
        int way = 0;
        while (way < Out && Count(board, way) <= 0) ++way;
        return way;
    }

private:
    bool _isPlayer;
};

/// How a match begins, unless the place that is played at says something else.
Board StartBoard();

/// Whether a board from outside makes sense: 24 points and no more than 15 checkers a side.
bool IsValid(const BoardState& state);

/// How far the side's checkers have to go together.
int CountPips(const Board& board, Side side);

}  // namespace game
