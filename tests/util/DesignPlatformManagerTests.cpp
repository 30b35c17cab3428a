/*
 * Checks which asset design is chosen for a screen of a given size and density.
 */
#include "app/DesignPlatformManager.h"

#include <gtest/gtest.h>

namespace game {

using enum AssetConfigurationType;

TEST(DesignTest, FollowsFromTheScreen) {
    // 1920 x 1080, a ratio of 1.78, is plain for a phone but wide for a tablet. Turning the screen
    // changes nothing, and a density of 0 counts as a tablet.
    const struct {
        engine::Vector2 size;
        float dpi;
        AssetConfigurationType design;
    } cases[] = {
        {{1920, 1080}, 440, Mobile}, {{2340, 1080}, 440, Mobile | WideMobile}, {{1080, 2340}, 440, Mobile | WideMobile},
        {{2048, 1536}, 264, Tablet}, {{2560, 1600}, 300, Tablet | WideTablet}, {{1920, 1080}, 0, Tablet | WideTablet},
    };
    for (const auto& [size, dpi, design] : cases)
        EXPECT_EQ(DesignPlatformManager::DesignFor(size, dpi), design) << size.x << " x " << size.y;
}

}  // namespace game
