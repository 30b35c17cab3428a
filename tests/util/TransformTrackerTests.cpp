/*
 * Places tagged objects and trackers in views and checks where a tracker ends up and when it
 * moves. A tracker finds the object that carries its tag, in whichever loaded view it is, and
 * takes over its position plus a bias. It does so when activated, when told to or when the window
 * changes, but does not follow each move of the object.
 */
#include "diagnostics/TransformTracker.h"

#include "engine/Views.h"
#include "engine/ui/Screen.h"

namespace game {

struct TransformTrackerTest : Views {
    // The current screen outlives the test, so the width set by one test is put back for the next.
    ~TransformTrackerTest() override { engine::Screen::current() = {}; }

    // The members below are initialized from view and from each other, so their order has to stay.
    engine::SceneObject& view = Load(R"(
        <View>
          <Object name="Coin" at="300 200" size="80 40"><TransformTrackingTag tag="TopBarWalletCoin"/></Object>
          <Object name="Other" active="false" at="0 9" size="10 10"><TransformTrackingTag tag="QuestButton"/></Object>
          <Object name="Hand" anchor="left" scale="0.5" size="10 10">
            <TransformTracker tag="TopBarWalletCoin" bias="5 0" takes-width="true" width-bias="20"/>
          </Object>
        </View>)");
    TransformTracker& tracker = *view.Find("Hand")->GetComponent<TransformTracker>();
    engine::Transform& hand = tracker.transform();
    engine::Transform& coin = view.Find("Coin")->transform();
};

TEST_F(TransformTrackerTest, StandsOverTheTaggedObjectAndFollowsItWhenToldTo) {
    EXPECT_EQ(hand.position(), coin.position() + engine::Vector3(5, 0));
    // The coin's 80 and the bias of 20 make 100; at a scale of 0.5 the hand needs a width of 200
    // for that. Its height stays 10.
    EXPECT_EQ(hand.size(), (engine::Vector2{200, 10})) << "as wide as the coin and 20 more, at half its size";

    coin.position({-100, 0, 0});
    // -95 would be the coin's new -100 plus the bias of 5. Moving the coin is not enough; the hand
    // goes there when the tag forces the update.
    EXPECT_NE(hand.position().x, -95);
    coin.object().GetComponent<TransformTrackingTag>()->ForceUpdatePosition();
    EXPECT_EQ(hand.position().x, -95);

    tracker.SearchingTag = TransformTag::QuestButton;
    tracker.RecalculatePosition();
    EXPECT_EQ(tracker.TrackedObject(), view.Find("Other")) << "also when that is switched off";

    view.Find("Other")->DestroyNow();
    tracker.RecalculatePosition();
    EXPECT_EQ(tracker.TrackedObject(), nullptr);
}

TEST_F(TransformTrackerTest, TheLastPlaceOnTheScreenCounts) {
    engine::SceneObject& news = Load(R"(
        <View><Object name="Wallet" at="300 200"><TransformTrackingTag tag="TopBarWalletCoin"/></Object>
          <Object name="Table" at="-50 0"><TransformTrackingTag tag="GameplayUserAvatar"/></Object>
          <Object name="News" active="false"><TransformTracker tag="TopBarWalletCoin"/>
            <TransformTracker tag="GameplayUserAvatar" needs-active="true"/></Object></View>)");
    engine::SceneObject& bubble = *news.Find("News");
    // Both trackers move the same object, and the later one wins with -50. Once Table is off,
    // needs-active leaves the second without a target, and the 300 of the first one stands.
    for (const float place : {-50.f, 300.f}) {
        bubble.SetActive(true);
        EXPECT_EQ(bubble.transform().position().x, place);
        bubble.SetActive(false);
        news.Find("Table")->SetActive(false);
    }
}

/// News that came in one game of the chest stand where the next one has room for them.
TEST_F(TransformTrackerTest, GoesOnToThePlaceThatIsLeft) {
    engine::SceneObject& first = Load(R"(
        <View><Object at="-70 30"><TransformTrackingTag tag="TopBarWalletCoin"/></Object></View>)");
    // Switching the hand off and on makes it search anew, and it takes the tag loaded last: -70 +
    // 5 = -65. When that object is off, the next frame leads it back to the coin at 300 + 5 = 305.
    for (const bool isOn : {false, true}) tracker.object().SetActive(isOn);
    ASSERT_EQ(hand.position().x, -65);
    first.SetActive(false);
    Frame();
    EXPECT_EQ(hand.position().x, 305);
}

TEST_F(TransformTrackerTest, FollowsTheWindow) {
    Frame();
    coin.position({-100, 0, 0});
    Frame();
    EXPECT_NE(hand.position().x, -95);
    // The frame before left the hand where it was although the coin had moved; the changed width
    // makes this one recalculate.
    engine::Screen::current().width = 2400;
    Frame();
    EXPECT_EQ(hand.position().x, -95);
}

}  // namespace game
