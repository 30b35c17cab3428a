#pragma once

#include "contexts/HighOrLow.h"

namespace game {

/// What may be staked from this purse.
BetsCalculatedComponent CalculateHolBet(const BetsConfigComponent& config, bool hasSpins, std::int64_t coins);
/// One step up or down, and whether the house allows it.
BetsCalculatedComponent Step(BetsCalculatedComponent bet, int direction);
bool CanStep(HighOrLowContext& game, int direction);
/// What a win brings beyond the bet.
PotentialWinComponent CalculateHolWin(const WinPrizeConfigComponent& prize, std::int64_t bet);

}  // namespace game
