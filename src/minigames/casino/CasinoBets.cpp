/*
 * Turns a purse into bet limits, limits into a bet, and a bet into the size of its heap of chips,
 * with no state kept between the calls.
 */
#include "minigames/casino/CasinoBets.h"

#include <algorithm>
#include <cmath>

namespace game {

BetLimits CasinoLimits(std::int64_t coins) {
    // For 25000 coins this stops at 10000; the purse counts as 20000, and a hundredth of that
    // gives limits of 200 to 4000.
    std::int64_t leadingDigit = 1;
    while (coins / leadingDigit >= 10) leadingDigit *= 10;
    const auto lowest = std::llrint(static_cast<double>(coins / leadingDigit * leadingDigit) / 100);
    return {lowest, 20 * lowest};
}

BlackJackBetComponent CasinoBet(BetLimits limits, std::int64_t coins, std::int64_t lastBet) {
    BlackJackBetComponent bet{.BetMin = limits.Lowest, .BetMax = limits.Highest, .Step = 1};
    // A purse below the lowest bet leaves the limits as they are, so BetMax doesn't fall under
    // BetMin.
    if (coins >= bet.BetMin) bet.BetMax = std::min(coins, bet.BetMax);
    const bool isAllowed = lastBet >= bet.BetMin && lastBet <= bet.BetMax;
    // With limits of 200 to 4000 and 1000 coins, a last bet of 2100 is too high and becomes 200 +
    // 800 / 2 = 600.
    bet.Bet = isAllowed && lastBet ? lastBet : bet.BetMin + (bet.BetMax - bet.BetMin) / 2;
    return bet;
}

BlackJackBetComponent BetAt(float share, BlackJackBetComponent bet) {
    bet.Bet = bet.BetMin + static_cast<std::int64_t>(static_cast<double>(share) * (bet.BetMax - bet.BetMin));
    return bet;
}

int ChipsStepOf(const BlackJackBetComponent& bet) {
    constexpr int most = 21, narrow = 11;
    const auto distance = static_cast<float>(bet.BetMax - bet.BetMin);
    // Equal ends leave no distance to divide by.
    if (distance <= 0) return 1;
    const float share = static_cast<float>(bet.Bet - bet.BetMin) / distance;
    const float choice = distance / static_cast<float>(bet.BetMax);
    // At 200 to 4000 a bet of 1150 is a quarter of the way: .25 * 21 rounds to step 5.
    if (choice > .45f) return std::clamp(static_cast<int>(std::lrint(share * most)), 1, most);
    // At 800 to 1000 the choice is .2, which makes 4 steps; a bet of 900 gets 11 + 2 = 13.
    const auto steps = static_cast<int>(std::lrint(choice / .045f));
    return narrow + std::clamp(static_cast<int>(std::lrint(share * static_cast<float>(steps))), 0, steps);
}

}  // namespace game
