/*
 * Checks small helpers for collections and geometry.
 */
#include "util/Collections.h"

#include <gtest/gtest.h>

#include "util/Geometry.h"

namespace game {

using Numbers = std::vector<int>;

TEST(Collections, CompareBeginnings) {
    EXPECT_TRUE(StartsWith(Numbers{1, 2, 3}, Numbers{1, 2}));
    EXPECT_TRUE(StartsWith(Numbers{1}, Numbers{}));
    EXPECT_FALSE(StartsWith(Numbers{1, 2}, Numbers{1, 2, 3}));
    EXPECT_FALSE(StartsWith(Numbers{1, 2, 3}, Numbers{1, 3}));
}

TEST(Collections, KeepTheFirstOfEachKey) {
    // 11 and 31 share the key 1, 22 and 52 the key 2. The first of each stays, in the old order.
    EXPECT_EQ(DistinctBy(Numbers{11, 22, 31, 43, 52}, [](int number) { return number % 10; }), (Numbers{11, 22, 43}));
}

TEST(Geometry, DrawsParticlesInFromAWideEllipse) {
    const Ellipse ellipse{{10, 0, 0}, 4, 2};
    // Less the offset 100 and the centre 10, x is 3: 9/16 is below 1, so inside. With y 2 higher
    // it is 9/16 + 4/4, outside.
    EXPECT_TRUE(PointIsInsideTheEllipse(ellipse, {113, 50}, {100, 50, 0}));
    EXPECT_FALSE(PointIsInsideTheEllipse(ellipse, {113, 52}, {100, 50, 0}));
}

}  // namespace game
