/*
 * Works out the stakes of the dice game and what a win adds to them. The limits come from the
 * purse, Step moves a copy of the bet, and CanStep tells whether that copy may be put. Fractions
 * of a coin are dropped.
 */
#include "minigames/highorlow/HolBet.h"

#include <algorithm>

namespace game {

/// Multiplied first: so a figure that comes out even stays even.
static std::int64_t Percent(std::int64_t coins, float percent) {
    return static_cast<std::int64_t>(static_cast<double>(coins) * percent / 100);
}

BetsCalculatedComponent CalculateHolBet(const BetsConfigComponent& config, bool hasSpins, std::int64_t coins) {
    BetsCalculatedComponent bet;
    bet.BetMin = std::max(Percent(coins, config.MinBetPercent), config.MinBetAbsolute);
    // Never below BetMin, which std::clamp needs. With spins the bet is MinBetAbsolute instead,
    // and that may lie below BetMin.
    bet.BetMax = std::max(Percent(coins, config.MaxBetPercent), bet.BetMin);
    bet.Bet =
        hasSpins ? config.MinBetAbsolute : std::clamp(Percent(coins, config.DefaultBetPercent), bet.BetMin, bet.BetMax);
    bet.Step = Percent(bet.BetMin, config.StepPercent);
    return bet;
}

BetsCalculatedComponent Step(BetsCalculatedComponent bet, int direction) {
    bet.Bet += direction * bet.Step;
    return bet;
}

bool CanStep(HighOrLowContext& game, int direction) {
    if (!game.hasBetsCalculated() || !game.hasBetsConfig() || !game.hasSpins()) return false;
    const BetsCalculatedComponent &now = game.betsCalculated(), next = Step(now, direction);
    const std::int64_t lowest = game.spins().Amount >= 1 ? game.betsConfig().MinBetAbsolute : now.BetMin;
    // A step that was cut to 0 coins allows neither direction.
    return now.Step >= 1 && (direction > 0 ? next.Bet <= now.BetMax : next.Bet >= std::min(lowest, now.BetMin));
}

PotentialWinComponent CalculateHolWin(const WinPrizeConfigComponent& prize, std::int64_t bet) {
    // The percentages include the stake: 200 at 150 percent is 300, so the win is 100.
    return {Percent(bet, prize.Lower) - bet, Percent(bet, prize.Higher) - bet};
}

}  // namespace game
