#pragma once

#include <vector>

#include "backend/records/BetData.h"
#include "backend/records/RouletteGameStateData.h"

namespace game::practice {

/// What the bets bring when the ball lies there.
RouletteGameStateData Settle(int number, const std::vector<BetData>& bets);

}  // namespace game::practice
