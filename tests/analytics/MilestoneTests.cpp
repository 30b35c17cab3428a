/*
 * Checks that the page around the game is called once for each level milestone between the
 * previous level and the present one.
 */
#include "Application.h"
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "engine/Stepped.h"

namespace game {

FeatureRules FBAnalyticFeature;

using MilestoneTests = Stepped;

TEST_F(MilestoneTests, ThePageHearsOfEachMilestoneThatIsPassed) {
    Contexts contexts;
    ecs::Feature systems;
    TestApplication application;
    application.hasPage = true;
    contexts.dI().ReplaceApplicationHolder(&application);
    systems.Add(FBAnalyticFeature, contexts);
    // Hands back the number of calls and empties the list, so each step is counted alone.
    const auto reach = [&](int before, int now) {
        contexts.gameInfo().ReplacePlayerPreviousLevel(before);
        contexts.gameInfo().Put(PlayerLevelProgressComponent{.Level = now});
        systems.Execute();
        return std::exchange(application.calls, {}).size();
    };
    // The level arrived at counts and the one left doesn't: 6 to 7 tells one, 7 to 8 none. A jump
    // tells each milestone on its way, and a fall tells nothing.
    EXPECT_EQ(reach(6, 7), 1u);
    EXPECT_EQ(reach(7, 8), 0u);
    EXPECT_EQ(reach(5, 21), 3u);
    EXPECT_EQ(reach(21, 6), 0u);
}

}  // namespace game
