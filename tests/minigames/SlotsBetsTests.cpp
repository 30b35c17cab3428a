/*
 * Checks how slot bets and lines adapt to the player's coins. A test configures the percentages
 * and the lowest bet first, then fits the bets to a balance, since fitting works from that
 * configuration. The outcome is read back from the slots context as one line of text, and it
 * carries over from one fit to the next until the context is reset.
 */
#include <gtest/gtest.h>

#include "contexts/Contexts.h"
#include "contexts/Slots.h"
#include "minigames/slots/Bets.h"

namespace game {

struct SlotsBetsTests : testing::Test {
    void Fit(std::int64_t coins) {
        slots.ReplacePlayerBalance(coins);
        FitBets(slots);
    }
    std::string Bets() {
        const BetsCalculatedComponent& bets = slots.betsCalculated();
        return std::to_string(bets.Bet) + " of " + std::to_string(bets.BetMin) + '-' + std::to_string(bets.BetMax) +
               " by " + std::to_string(bets.Step) + " on " + std::to_string(slots.linesAmount().Amount);
    }
    void Configure(std::int64_t lowest, int lines = 9) {
        slots.Put(BetsConfigComponent{.DefaultBetPercent = .1f,
                                      .MinBetPercent = .01f,
                                      .MaxBetPercent = .5f,
                                      .StepPercent = .05f,
                                      .MinBetAbsolute = lowest});
        slots.ReplaceLinesAmountConfig(lines);
    }

    Contexts contexts;
    SlotsContext& slots = contexts.slots();
};

TEST_F(SlotsBetsTests, BetsFollowThePurse) {
    // With 10'000 coins on 9 lines a line gets 1'111, so the default of 10% is 111 and the maximum
    // of 50% is 555. With 75 coins 7 lines at 10 cost 70 and an eighth is too dear. In the last
    // row the uneven digits come from single-precision floats, which can't hold 100'000'000'000
    // exactly.
    const struct {
        std::int64_t coins, lowest;
        const char* bets;
    } cases[] = {
        {10'000, 10, "111 of 11-555 by 55 on 9"},
        {500, 10, "10 of 10-27 by 3 on 9"},
        {8, 10, "10 of 10-0 by 0 on 1"},
        {75, 10, "10 of 10-4 by 1 on 7"},
        {10'000, 50, "111 of 50-555 by 55 on 9"},
        {10'000, 200, "200 of 200-555 by 55 on 9"},
        {10'000, 111, "111 of 11-555 by 55 on 9"},
        {0, 0, "1 of 0-0 by 0 on 1"},
        {9'000'000'000'000, 10, "99999997952 of 10000000000-499999997952 by 49999998976 on 9"},
    };
    for (const auto& [coins, lowest, bets] : cases) {
        // Lines given up for 8 coins would otherwise still be missing in the row that expects 7.
        slots.Reset();
        Configure(lowest);
        Fit(coins);
        EXPECT_EQ(Bets(), bets) << coins << " at least " << lowest;
    }
}

TEST_F(SlotsBetsTests, LinesThatWereGivenUpComeBackByHand) {
    Configure(10);
    Fit(75);
    Fit(5);
    Fit(500);
    EXPECT_EQ(slots.linesAmount().Amount, 1);
    EXPECT_FALSE(CanStepLines(slots, -1));
    StepLines(slots, 1);
    EXPECT_EQ(slots.linesAmount().Amount, 2);
    // The maximum bet also brings back all 9 lines. It stays on the steps: 10 + 5 * 3 = 25, as 28
    // would pass 27.
    SetMaxBet(slots);
    EXPECT_EQ(Bets(), "25 of 10-27 by 3 on 9");
    EXPECT_FALSE(CanSetMaxBet(slots) || CanStepBet(slots, 1));
    StepBet(slots, -1);
    EXPECT_EQ(slots.betsCalculated().Bet, 22);
}

TEST_F(SlotsBetsTests, FreeSpinsKeepTheirStakeWhateverThePurse) {
    Configure(10);
    slots.ReplaceFreeSpins(111, 9);
    slots.ReplaceSlotsAutoSpinAmount(3);
    Fit(20);
    EXPECT_EQ(slots.betsCalculated().Bet, 111);
    // 111 on 9 lines is 999, far more than the 20 coins in the purse.
    EXPECT_EQ(TotalBet(slots), 999);
    for (const int direction : {-1, 1}) EXPECT_FALSE(CanStepBet(slots, direction) || CanStepLines(slots, direction));
    EXPECT_FALSE(CanSetMaxBet(slots));
}

}  // namespace game
