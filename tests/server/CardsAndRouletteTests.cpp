/*
 * Measures what the house keeps at cards and roulette by calling the rules directly, without
 * requests. Blackjack is played a million times and judged by the change of the purse, while
 * roulette is settled once for every number and can be summed exactly.
 */
#include "Guest.h"
#include "server/Answer.h"
#include "server/answers/Blackjack.h"
#include "server/answers/Roulette.h"

namespace game::practice {

class CardTableTests : public Guest {};

TEST_F(CardTableTests, WhoPlaysLikeTheHouseLosesOneCoinInTwenty) {
    constexpr int hands = 1'000'000, bet = 100, stands = 17;
    // Enough for the worst case: a million lost hands of 100 take 100'000'000.
    Run("coins 1000000000000");
    const std::int64_t before = Coins();
    Call call{*server, server->players.Find(userId)};
    for (int i = 0; i < hands; ++i) {
        BlackjackGameStateData state;
        Deal(call, state, bet);
        while (!state.IsEnded) state.Player.RightHand.Points < stands ? Hit(call, state) : Stand(call, state);
    }
    // The part of the stakes that comes back. A loss of 5'500'000 on stakes of 100'000'000 gives
    // .945.
    const double share = 1 + static_cast<double>(Coins() - before) / hands / bet;
    RecordProperty("share", std::to_string(share));
    EXPECT_NEAR(share, .945, .01);
}

/// Over the thirteen numbers, each bet as often as the wheel would.
TEST(RouletteOddsTests, EachBetPaysTheSame) {
    // The second figure counts bets returned over all thirteen numbers. 1'200 divides evenly by 2,
    // 3, 4 and 6, so no payment needs rounding.
    const std::pair<BetData, double> bets[] = {{{1'200, "Straight", {5}}, 12},
                                               {{1'200, "Split", {1, 2}}, 12},
                                               {{1'200, "Threeline", {1, 2, 3}}, 12},
                                               {{1'200, "Corner", {1, 2, 4, 5}}, 12},
                                               {{1'200, "HalfDozen", {1, 2, 3, 4, 5, 6}}, 12.5},
                                               {{1'200, "Column", {3, 6, 9, 12}}, 12.5},
                                               {{1'200, "Red", {1, 3, 5, 8, 10, 12}}, 12.5}};
    for (const auto& [bet, returned] : bets) {
        std::int64_t paid = 0;
        for (int number = 0; number <= 12; ++number) {
            const RouletteGameStateData result = Settle(number, {bet});
            paid += result.WinAmount + result.RefundAmount;
        }
        EXPECT_DOUBLE_EQ(static_cast<double>(paid) / bet.BetSize, returned) << bet.Type;
    }
}

}  // namespace game::practice
