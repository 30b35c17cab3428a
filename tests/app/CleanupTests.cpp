/*
 * Checks the notices that stay in the cleanup context when an entity or a component goes away. The
 * helpers copy the components that others watch onto a new entity there, and the cleanup feature
 * removes it later.
 */
#include <gtest/gtest.h>

#include "app/EntityExtentions.h"
#include "app/Features.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "popups/PlatformPopup.h"

namespace game {

FeatureRules CleanupFeature;

struct CleanupTest : testing::Test {
    // Empties the shared contexts, since the counts below take in whatever lies there.
    ~CleanupTest() override { contexts.Reset(); }

    /// The only notice.
    CleanupEntity& notice() { return *contexts.cleanup().GetGroup(CleanupMatcher::CleanupMarker()).single(); }

    Contexts& contexts = Contexts::sharedInstance();
};

TEST_F(CleanupTest, DestroyedEntityLeavesCopiesOfWhatOthersWatchForOneFrame) {
    PopupEntity& popup = contexts.popup().CreateEntity();
    popup.AddPopupRequest(PlatformPopup::Settings, false);
    popup.AddLoadPopupRequest(PlatformPopup::Settings);
    ecs::Feature feature;
    CleanupFeature(feature, contexts);

    DestroyAndNotifyCleanup(popup);

    EXPECT_FALSE(popup.isAlive());
    EXPECT_EQ(notice().loadPopupRequest().TargetPopup, PlatformPopup::Settings);
    feature.Cleanup();
    // The first Cleanup ends the frame of the destruction and spares the notice, so systems can
    // still see it in the next frame. The second removes it.
    EXPECT_EQ(contexts.cleanup().count(), 1u);
    feature.Cleanup();
    EXPECT_EQ(contexts.cleanup().count(), 0u);
}

TEST_F(CleanupTest, EntityThatNobodyWatchesLeavesNothing) {
    GameplayEntity& point = contexts.gameplay().CreateEntity();
    point.AddIndex(3);
    DestroyAndNotifyCleanup(point);
    EXPECT_FALSE(point.isAlive());
    EXPECT_EQ(contexts.cleanup().count(), 0u);
}

TEST_F(CleanupTest, RemovedComponentLeavesItsCopyOnce) {
    GameplayEntity& step = contexts.gameplay().CreateEntity();
    // A move from 24 to 18 with a 6, which meets a blot on 18.
    step.AddPass(24, 18, {6}, {18}, true);

    RemoveComponentAndNotifyCleanup(step, PassComponent::type);
    // The component is already gone, so this call must neither fail nor leave a second notice.
    RemoveComponentAndNotifyCleanup(step, PassComponent::type);

    EXPECT_FALSE(step.hasPass());
    EXPECT_EQ(notice().pass().BlotIndexes, std::vector<int>{18});
}

}  // namespace game
