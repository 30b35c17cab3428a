/*
 * Spins the slot reels frame by frame and checks that they come to rest on the symbols they were
 * told to show. The fixture runs the spin systems by hand after each frame, and the tests start,
 * stop, land or halt the reels between those turns. The reel entities in the slots context hold
 * the state that is compared at the end.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Slots.h"
#include "engine/Stepped.h"
#include "minigames/slots/Reels.h"
#include "resources/Sounds.h"

namespace game {

FeatureRules SlotsSpinAnimationFeature;

class SlotsReelsTests : public Stepped {
protected:
    SlotsReelsTests() {
        contexts.dI().ReplaceSoundManagerHolder(&sounds);
        systems.Add(SlotsSpinAnimationFeature, contexts);
        systems.Initialize();
    }

    void Turn(int frames) {
        // Ends early once the reels rest, so the count is an upper limit.
        for (; frames > 0 && !AreReelsStill(slots); --frames) {
            Frame();
            systems.Execute();
        }
    }
    /// What the window shows, row by row.
    std::vector<int> Window() {
        // The reel's Id is the column and its symbol at index 0 is left out: row 1 of reel 2 goes
        // to 3 * 1 + 2 = 5.
        std::vector<int> window(9);
        for (const SlotsEntity& entity : slots.GetGroup(SlotsMatcher::SlotsReel()).entities())
            for (int row = 0; row < 3; ++row)
                window[3 * row + entity.slotsReel().Id] = entity.slotsReel().Symbols[row + 1];
        return window;
    }

    Contexts contexts;
    SlotsContext& slots = contexts.slots();
    SoundsHeard sounds;
    // Declared last, so it is destroyed before the contexts and sounds its systems work with.
    ecs::Feature systems;
    const std::vector<int> matrix{1, 2, 3, 4, 5, 6, 7, 8, 1};
};

TEST_F(SlotsReelsTests, TheyStopWhereTheServerSays) {
    for (const float pace : {.07f, 1.f, 4.f})
        for (const bool isStopped : {false, true}) {
            stage.clock().timeScale(pace);
            // Counts a frame as a tenth of a second before scaling: half a second takes 6 frames
            // at pace 1 but 2 at pace 4.
            const auto frames = [&](float seconds) { return static_cast<int>(seconds / pace / .1f) + 1; };
            StartReels(contexts);
            // A stop requested before the answer must not bring the reels to rest, as there is
            // nothing to land on yet.
            StopReels(slots);
            Turn(frames(6));
            EXPECT_FALSE(AreReelsStill(slots)) << "without an answer";
            LandReels(slots, matrix);
            if (isStopped) StopReels(slots);
            Turn(frames(isStopped ? .5f : 3));
            EXPECT_TRUE(AreReelsStill(slots)) << pace << isStopped;
            EXPECT_EQ(Window(), matrix) << pace << isStopped;
        }
}

TEST_F(SlotsReelsTests, WithoutAnAnswerTheyAreHaltedAtOnce) {
    StartReels(contexts);
    Turn(3);
    HaltReels(contexts);
    EXPECT_TRUE(AreReelsStill(slots));
    for (const SlotsEntity& entity : slots.GetGroup(SlotsMatcher::SlotsReel()).entities())
        EXPECT_EQ(entity.slotsReel().Turn, 0);
}

}  // namespace game
