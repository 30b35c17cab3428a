#pragma once

#include <optional>
#include <span>
#include <vector>

#include "backend/records/PassInfo.h"
#include "match/Board.h"
#include "match/Pass.h"

namespace game {

/// The values that a roll gives to play: a double counts four times.
std::vector<int> ValuesOfRoll(int first, int second);

/// With what the side may go on: one checker's ways with one or more of the values. A turn has to use as many dice as
/// it can, the larger one if only one of the two, and no way listed here spoils that.
std::vector<Pass> GetAvailablePasses(const Board& board, const std::vector<int>& unusedValues, Side side);

/// Moves the checker and sends those it hits to their bar.
void Apply(const Pass& pass, Board& board);

/// A whole turn: its passes take one die each.
struct Play {
    std::vector<Pass> Passes;
    Board Result;
};

/// All legal turns that end on different boards: one without passes if nothing can be played.
std::vector<Play> GetPlays(const Board& board, const std::vector<int>& values, Side side);

/// As told to the other end, which knows whose bar or tray is meant.
PassInfo Serialize(int from, int to);
/// Where the other end's passes lead, if they are a whole legal turn.
std::optional<Board> Follow(const Board& board, const std::vector<int>& values, std::span<const PassInfo> passes,
                            Side side);

}  // namespace game
