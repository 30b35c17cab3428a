/*
 * Works out limits, step and stake of a blackjack bet from the purse and the configured
 * percentages, and moves a stake by steps.
 */
#include "minigames/blackjack/BlackJackBet.h"

#include <algorithm>

namespace game {

BlackJackBetComponent CalculateBlackJackBet(const BlackJackConfigComponent& config, std::int64_t coins,
                                            std::int64_t currentBet) {
    constexpr std::int64_t lowest = 100;
    // The limits are hundredths of the purse, the steps between them hundredths of their distance.
    const std::int64_t unit = coins / 100;
    BlackJackBetComponent bet;
    // With 50 coins the unit is 0 and both limits become 100. The maximum comes first because the
    // clamp below needs it as an upper bound that isn't under the lowest bet.
    bet.BetMax = std::max(lowest, config.MaxBet * unit);
    bet.BetMin = std::clamp(config.MinBet * unit, lowest, bet.BetMax);
    const std::int64_t share = (bet.BetMax - bet.BetMin) / 100;
    const std::int64_t usual = bet.BetMin + config.DefaultBet * share;
    bet.Step = bet.BetMin + config.Step * share;
    bet.Bet = currentBet >= usual && currentBet <= bet.BetMax ? currentBet : usual;
    return bet;
}

BlackJackBetComponent Step(BlackJackBetComponent bet, int direction) {
    bet.Bet = std::clamp(bet.Bet + direction * bet.Step, bet.BetMin, bet.BetMax);
    return bet;
}

}  // namespace game
