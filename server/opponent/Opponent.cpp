#include "server/opponent/Opponent.h"

#include <algorithm>
#include <array>

namespace game::practice {

/// Of 36 rolls, those that hit a blot so many pips away.
constexpr std::array<int, 25> hittingRolls{0, 11, 12, 14, 15, 15, 17, 6, 6, 5, 3, 2, 3,
                                           0, 0,  1,  1,  0,  1,  0,  1, 0, 0, 0, 1};

/// How likely the other side's next roll hits the blot.
static double Danger(const Board& board, Side side, int blot) {
    int rolls = side.Other().Count(board, 0) ? hittingRolls[Side::Out - blot] : 0;
    for (int way = blot + 1; way < Side::Out; ++way)
        if (side.Count(board, way) < 0) rolls += hittingRolls[way - blot];
    return std::min(rolls, 36) / 36.;
}

static bool HavePassed(const Board& board, Side side) {
    return side.Rearmost(board) + side.Other().Rearmost(board) > Side::Out;
}

/// How far the side is ahead, and what its places are worth, in pips.
static double Evaluate(const Board& board, Side side) {
    const Side other = side.Other();
    double value = CountPips(board, other) - CountPips(board, side) + 2 * side.Count(board, Side::Out);
    if (HavePassed(board, side)) return value;

    int inRow = 0, pointsAtHome = 0;
    for (int way = 1; way < Side::Out; ++way) {
        const int count = side.Count(board, way);
        if (count == 1) value -= way * Danger(board, side, way);
        inRow = count >= 2 ? inRow + 1 : 0;
        if (count < 2) continue;
        const bool isAtHome = way >= Side::Home, isAnchor = way <= 6;
        value += 1.5 * inRow + 4 * isAtHome + 3 * isAnchor;
        pointsAtHome += isAtHome;
    }
    return value + 4 * pointsAtHome * other.Count(board, 0);
}

Play ChoosePlay(const Board& board, const std::vector<int>& values, Side side) {
    return std::ranges::max(GetPlays(board, values, side), {},
                            [&](const Play& play) { return Evaluate(play.Result, side); });
}

/// A lead means much more once nobody can be hit.
static bool IsAhead(const Board& board, Side side, double inRace, double before) {
    const double lead = (Evaluate(board, side) - Evaluate(board, side.Other())) / 2;
    return lead > CountPips(board, side) * (HavePassed(board, side) ? inRace : before);
}

// In matches between two of the folk such a lead wins 70 and 75 of 100.
bool OffersDouble(const Board& board, Side side) { return IsAhead(board, side, .07, .28); }
bool AcceptsDouble(const Board& board, Side side) { return !IsAhead(board, side.Other(), .12, .42); }

}  // namespace game::practice
