/*
 * Pins down how a roulette bet's bit mask turns into numbers, a bet type and the fields beneath
 * it, and how the bet limits follow from the purse. The tests pass literal inputs to plain
 * functions and share no state, so their order doesn't matter.
 */
#include <gmock/gmock.h>

#include "minigames/roulette/RouletteBets.h"
#include "minigames/roulette/RouletteTable.h"

namespace game {

using testing::ElementsAre;

TEST(RouletteTests, AMaskTellsWhatABetCovers) {
    // Bits 1, 2, 4 and 5 name the numbers themselves; bits 23 and 25 add no number and tell a
    // split from a corner.
    const auto split = 1 << 1 | 1 << 2 | 1 << 23, corner = 1 << 1 | 1 << 2 | 1 << 4 | 1 << 5 | 1 << 25;
    EXPECT_THAT(NumbersOf(1), ElementsAre(0));
    EXPECT_THAT(NumbersOf(split), ElementsAre(1, 2));
    EXPECT_THAT(NumbersOf(corner), ElementsAre(1, 2, 4, 5));
    EXPECT_THAT(NumbersOf(1 << 17), ElementsAre(2, 5, 8, 11));
    const std::pair<int, BetCellType> types[] = {{0, BetCellType::None},
                                                 {1, BetCellType::Straight},
                                                 {split, BetCellType::Split},
                                                 {corner, BetCellType::Corner},
                                                 {14 | 1 << 24, BetCellType::Threeline},
                                                 {1 << 14, BetCellType::HalfDozen},
                                                 {1 << 17, BetCellType::Column},
                                                 {1 << 21, BetCellType::Red}};
    for (const auto& [mask, type] : types) EXPECT_EQ(BetTypeOf(mask), type) << mask;
    // The outside field itself comes first, then the numbers of its row.
    EXPECT_THAT(FieldsUnder(1 << 16),
                ElementsAre(RouletteCellType::TwoToOneRowOne, RouletteCellType::Three, RouletteCellType::Six,
                            RouletteCellType::Nine, RouletteCellType::Twelve));
}

TEST(RouletteTests, TheLimitsFollowWhatIsLeftOfThePurse) {
    const RouletteConfigComponent config{.MinBet = 1, .MinBetAbs = 100, .MaxBet = 11, .DefaultBet = 10, .Step = 10};
    const auto limits = [&](std::int64_t coins, std::int64_t reserved) {
        const BetPropsComponent props = CalculateBetProps(config, coins, reserved);
        return std::vector<std::int64_t>{props.MinBet, props.MaxBet, props.DefaultBet, props.Step};
    };
    // The maximum is 11% of 10'000, and the default is the minimum plus 10% of the span: 100 +
    // 1'000 / 10 = 200.
    EXPECT_THAT(limits(10'000, 0), ElementsAre(100, 1'100, 200, 200));
    // Reserved coins come off first: 11% of 9'800 is 1'078, and 100 + 97.8 is cut to 197.
    EXPECT_THAT(limits(10'000, 200), ElementsAre(100, 1'078, 197, 197));
    EXPECT_THAT(limits(0, 500), ElementsAre(100, 100, 100, 100));
}

}  // namespace game
