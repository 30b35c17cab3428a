#pragma once

#include <cstdint>

#include "contexts/shared/BlackJackBet.h"
#include "contexts/shared/BlackJackConfig.h"

/// What may be bet in the Card Room, and the chips for it.
namespace game {

struct BetLimits {
    std::int64_t Lowest = 0, Highest = 0;
};

/// They follow the purse.
BetLimits CasinoLimits(std::int64_t coins);
/// The last bet stays while it is allowed; otherwise it is one in the middle.
BlackJackBetComponent CasinoBet(BetLimits limits, std::int64_t coins, std::int64_t lastBet);
/// A share of the way from the lowest bet to the highest.
BlackJackBetComponent BetAt(float share, BlackJackBetComponent bet);
/// How large the heap of chips is, from 1 to 21. A table with a narrow choice has the larger heaps only.
int ChipsStepOf(const BlackJackBetComponent& bet);

}  // namespace game
