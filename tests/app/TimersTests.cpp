/*
 * Tests timers that are entities in a context and are counted down by a feature from the frame's
 * delta time. The fixture plays single frames of chosen length, so that completion, removal and
 * rounding can be followed exactly.
 */
#include "app/Timers.h"

#include <gmock/gmock.h>

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Timers.h"

namespace game {

// FeatureRules is a function type, so this declares a function and not a variable.
FeatureRules TimersFeature;

struct TimersTest : testing::Test {
    // The members are declared below but are all constructed before this body runs.
    TimersTest() { TimersFeature(feature, contexts); }

    // The delta has to be in place before Execute, which counts with it. Cleanup then ends the
    // frame.
    void Frame(float seconds) {
        contexts.gameFlow().ReplaceGameDeltaTime(seconds, 0);
        feature.Execute();
        feature.Cleanup();
    }

    Contexts contexts;
    TimersContext& timers = contexts.timers();
    ecs::Feature feature;
};

TEST_F(TimersTest, CompletesAndStaysVisibleForOneFrame) {
    const TimersEntity& timer = StartTimer(timers, TimerName::Matching, TimeSpan::FromSeconds(1));
    Frame(.6f);
    EXPECT_TRUE(IsTimerRunning(timers, TimerName::Matching));
    // 1000 ms less 600 leaves 400. The second frame passes zero and completes the timer, and the
    // third removes it, after which the reference is no longer valid.
    EXPECT_EQ(timer.timeLeft().Value, TimeSpan{400});
    Frame(.6f);
    EXPECT_TRUE(IsTimerInState(timer, TimerName::Matching, TimerStatus::Completed));
    Frame(.6f);
    EXPECT_EQ(timers.count(), 0u);
}

TEST_F(TimersTest, KeepsTimeWhateverTheFramesLast) {
    // Each round plays 10 of the 100 seconds. At 4000 frames a second a frame lasts 0.25 ms, so a
    // timer that dropped fractions of a millisecond would stand still.
    for (const float frames : {60.f, 75.f, 4000.f}) {
        const TimersEntity& timer = StartTimer(timers, TimerName::Heist, TimeSpan::FromSeconds(100));
        for (int frame = 0; frame < frames * 10; ++frame) Frame(1 / frames);
        EXPECT_NEAR(timer.timeLeft().Value.totalSeconds(), 90, .01) << frames << " frames a second";
    }
}

TEST_F(TimersTest, SlowlyToldTimerCompletesWhenItTellsZero) {
    const TimersEntity& timer =
        StartTimer(timers, TimerName::Heist, TimeSpan::FromSeconds(2.5), TimeSpan::FromSeconds(1));
    // The time left changes only after each full second: 2500 at 0.5 s, 1500 at 1 s, 500 at 2 s,
    // -500 at 3 s. The timer of 2.5 s therefore completes half a second late.
    for (const int left : {2500, 1500, 1500, 500, 500, -500}) {
        Frame(.5f);
        EXPECT_EQ(timer.timeLeft().Value, TimeSpan{left});
    }
    EXPECT_FALSE(IsTimerRunning(timers, TimerName::Heist));
}

TEST_F(TimersTest, TimersOfOneNameAreCompletedAndCancelledOneByOne) {
    StartTimer(timers, TimerName::Heist, TimeSpan::FromSeconds(9));
    StartTimer(timers, TimerName::Heist, TimeSpan::FromSeconds(9));
    CompleteTimer(timers, TimerName::Heist);
    EXPECT_NE(GetTimerEntity(timers, TimerName::Heist, TimerStatus::Running), nullptr);
    CancelTimer(timers, TimerName::Heist);
    // The cancelled entity goes at once, without a frame, and the one left is still running.
    EXPECT_EQ(timers.count(), 1u);
    EXPECT_TRUE(IsTimerRunning(timers, TimerName::Heist));
}

}  // namespace game
