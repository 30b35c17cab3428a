#pragma once

#include "match/PassFinder.h"

namespace game::practice {

/// How the folk of the inn play: they look at every board that a roll can lead to, and take the one they like best.
Play ChoosePlay(const Board& board, const std::vector<int>& values, Side side);

/// Whether the side, which is about to roll, is far enough ahead to raise the stake.
bool OffersDouble(const Board& board, Side side);
/// Whether the side still sees a chance when the other one has offered.
bool AcceptsDouble(const Board& board, Side side);

}  // namespace game::practice
