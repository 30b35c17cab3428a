/*
 * Plays a million rounds of high or low and expects between 96 and 98 percent of the bets to come
 * back.
 */
#include "server/answers/HighOrLow.h"

#include <gtest/gtest.h>

#include "engine/Stepped.h"

namespace game::practice {

class HighOrLowTests : public Stepped {};

TEST_F(HighOrLowTests, TheHouseKeepsLittleWhateverThePlayerBetsOn) {
    constexpr int rounds = 1'000'000;
    constexpr std::int64_t bet = 1'000;
    Chance chance;
    double paid = 0;
    for (int i = 0; i < rounds; ++i) {
        int house;
        // Rolls again on 2 and 12, which nobody can bet on.
        do house = chance.Die() + chance.Die();
        while (house < 3 || house > 11);
        // Both kinds of bet take turns.
        paid += static_cast<double>(PlayHighOrLow(chance, bet, house, i % 2).paid) / bet;
    }
    RecordProperty("share", std::to_string(paid / rounds));
    EXPECT_NEAR(paid / rounds, .97, .01);
}

}  // namespace game::practice
