/*
 * Checks a counter that rolls its text towards a new number, at ten frames a second. TextAfter
 * runs the frames by hand, late hooks included, and returns the text then shown. The tests hide
 * and show the object to see when a count starts and from where.
 */
#include "util/CounterComponent.h"

#include <gtest/gtest.h>

#include "engine/scene/Stage.h"
#include "engine/ui/Text.h"

namespace game {

class CounterTest : public testing::Test {
protected:
    std::string TextAfter(int frames) {
        while (frames-- > 0) {
            stage.BeginFrame();
            stage.RunHooks();
            stage.RunLateHooks();
        }
        return text.text();
    }

    engine::Stage stage{engine::Clock(.1)};
    engine::SceneObject& object = engine::SceneObject::Create("Counter");
    engine::Text& text = object.AddComponent<engine::Text>();
    CounterComponent& counter = object.AddComponent<CounterComponent>();
};

TEST_F(CounterTest, RollsToItsValueInASecond) {
    // Three billion is more than a signed 32-bit number holds. Five frames are half a second, so
    // half the sum is shown.
    counter.SetNewValue(3'000'000'000);
    EXPECT_EQ(TextAfter(5), "1500000000");
    EXPECT_EQ(TextAfter(6), "3000000000");
    counter.SetNewValue(2'000'000'000);
    EXPECT_EQ(TextAfter(5), "2500000000");
}

TEST_F(CounterTest, BeginsWhereItWasPutBeforeItCouldBeSeen) {
    object.SetActive(false);
    // A duration of 0 sets 500 at once, even while hidden, so half a second on the way to 1000
    // shows 750.
    counter.CountTo(500, 0);
    counter.CountTo(1000, 1);
    object.SetActive(true);
    EXPECT_EQ(TextAfter(5), "750");
}

TEST_F(CounterTest, StartsOnceItCanBeSeen) {
    object.SetActive(false);
    counter.SetNewValue(100);
    EXPECT_EQ(TextAfter(20), "");
    object.SetActive(true);
    EXPECT_EQ(TextAfter(5), "50");
    object.SetActive(false);
    object.SetActive(true);
    // No frame is run here: the full sum has to be there as soon as the object is shown again.
    EXPECT_EQ(TextAfter(0), "100") << "whoever comes back sees the whole sum";
}

}  // namespace game
