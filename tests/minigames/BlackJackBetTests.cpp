/*
 * Checks how the limits, the first raise and the proposed bet follow from the player's coins.
 */
#include "minigames/blackjack/BlackJackBet.h"

#include <gmock/gmock.h>

namespace game {

// The limits and steps are percentages. With 1,000,000 coins the bet runs from 10,000 to 100,000;
// 5% of the 90,000 between them is 4,500, so the step is 14,500 and the default of 20% is 28,000.
static std::vector<std::int64_t> Bet(std::int64_t coins, std::int64_t current) {
    const BlackJackBetComponent bet =
        CalculateBlackJackBet({.MinBet = 1, .MaxBet = 10, .Step = 5, .DefaultBet = 20}, coins, current);
    return {bet.BetMin, bet.BetMax, bet.Step, bet.Bet};
}

TEST(BlackJackBetTests, TheBetFollowsThePurse) {
    struct {
        std::int64_t coins, current;
        std::vector<std::int64_t> bet;
    } const cases[] = {
        {1'000'000, 0, {10'000, 100'000, 14'500, 28'000}},
        {15'000, 0, {150, 1'500, 215, 410}},
        {10'000, 0, {100, 1'000, 145, 280}},
        {5'000, 0, {100, 500, 120, 180}},
        {99, 0, {100, 100, 100, 100}},
        {3'000'000'000, 0, {30'000'000, 300'000'000, 43'500'000, 84'000'000}},
        // Raised, lowered, and too high by now.
        {1'000'000, 50'000, {10'000, 100'000, 14'500, 50'000}},
        {1'000'000, 20'000, {10'000, 100'000, 14'500, 28'000}},
        {1'000'000, 150'000, {10'000, 100'000, 14'500, 28'000}},
    };
    for (const auto& [coins, current, bet] : cases) EXPECT_EQ(Bet(coins, current), bet) << coins << " " << current;
}

}  // namespace game
