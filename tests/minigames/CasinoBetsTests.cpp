/*
 * Checks the arithmetic of casino bets: limits from the purse, the bet proposed within them and
 * the height of the chip stack that stands for it.
 */
#include "minigames/casino/CasinoBets.h"

#include <gmock/gmock.h>

namespace game {

TEST(CasinoBetsTests, TheLimitsFollowThePurse) {
    // A hundredth of the coins, cut down to its first digit: 123,456 gives 1,234 and then 1,000.
    const std::pair<std::int64_t, std::int64_t> lowest[] = {
        {0, 0},      {59, 0},       {150, 1},         {999, 9},
        {5'000, 50}, {75'000, 700}, {123'456, 1'000}, {60'000'000'000, 600'000'000}};
    for (const auto& [coins, bet] : lowest) {
        EXPECT_EQ(CasinoLimits(coins).Lowest, bet) << coins;
        EXPECT_EQ(CasinoLimits(coins).Highest, 20 * bet) << coins;
    }
}

TEST(CasinoBetsTests, TheLastBetStaysWhileItIsAllowed) {
    struct {
        BetLimits limits;
        std::int64_t coins, last, bet, highest;
    } const cases[] = {{{1'000, 20'000}, 100'000, 3'000, 3'000, 20'000},
                       {{5'000, 100'000}, 100'000, 3'000, 52'500, 100'000},
                       {{1'000, 20'000}, 8'000, 0, 4'500, 8'000},
                       {{200, 3'200}, 100, 0, 1'700, 3'200}};
    for (const auto& [limits, coins, last, expected, highest] : cases) {
        const BlackJackBetComponent bet = CasinoBet(limits, coins, last);
        EXPECT_EQ(bet.Bet, expected);
        EXPECT_EQ(bet.BetMax, highest);
    }
}

TEST(CasinoBetsTests, MoreChipsStandForHigherBets) {
    const auto step = [](std::int64_t bet, std::int64_t lowest, std::int64_t highest) {
        return ChipsStepOf({.Bet = bet, .BetMin = lowest, .BetMax = highest, .Step = 1});
    };
    EXPECT_EQ(step(1'000, 1'000, 20'000), 1);
    EXPECT_EQ(step(10'500, 1'000, 20'000), 10);
    EXPECT_EQ(step(20'000, 1'000, 20'000), 21);
    // In a narrow range even the lowest bet has a stack of 11. Without a range the step is 1.
    EXPECT_EQ(step(1'000, 1'000, 1'500), 11);
    EXPECT_EQ(step(1'500, 1'000, 1'500), 18);
    EXPECT_EQ(step(0, 0, 0), 1);
}

}  // namespace game
