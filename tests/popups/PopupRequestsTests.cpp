#include "popups/PopupRequests.h"

#include <gtest/gtest.h>

#include "contexts/Popup.h"

namespace game {

struct PopupRequestsTest : testing::Test {
    PopupEntity& Show(PopupAlias alias, std::optional<PopupLayer> layer = {}) {
        PopupEntity& popup = *OpenPopup(popups, alias, {}, layer);
        popup.isPopupShowing(true);
        return popup;
    }
    std::size_t count() { return popups.GetGroup(PopupMatcher::PopupRequest()).count(); }

    PopupContext popups;
};

TEST_F(PopupRequestsTest, PopupIsAskedForOnce) {
    EXPECT_TRUE(OpenPopup(popups, PopupAlias::Store));
    EXPECT_FALSE(OpenPopup(popups, PopupAlias::Store));
    EXPECT_TRUE(IsPending(popups, PopupAlias::Store));
    EXPECT_TRUE(ClosePopup(popups, PopupAlias::Store, {}, true));
    EXPECT_FALSE(ClosePopup(popups, PopupAlias::Store));
    EXPECT_TRUE(GetPopupEntity(popups, PopupAlias::Store)->isPopupClosedByCloseButtonClick());
    EXPECT_TRUE(OpenPopup(popups, PopupAlias::Store)) << "The closing one doesn't stand in the way.";
    EXPECT_EQ(count(), 2u);
}

TEST_F(PopupRequestsTest, OneOnTheScreenIsClosedBeforeOneThatWaits) {
    PopupEntity& waiting = popups.CreateEntity();
    waiting.AddPopupRequest(PopupAlias::InfoModalPopup, true);
    PopupEntity& showing = ShowInfoModalPopup(popups, "Body", "Title", "OK");
    showing.isPopupShowing(true);
    ClosePopup(popups, PopupAlias::InfoModalPopup);
    EXPECT_FALSE(showing.popupRequest().Show);
    EXPECT_EQ(GetPopupEntity(popups, PopupAlias::InfoModalPopup), &waiting);
}

TEST_F(PopupRequestsTest, AnyAsksForEveryPopup) {
    EXPECT_FALSE(IsShowingNow(popups, PopupAlias::Any));
    OpenPopup(popups, PopupAlias::Settings);
    EXPECT_FALSE(IsShowingNow(popups, PopupAlias::Any));
    Show(PopupAlias::Store);
    EXPECT_TRUE(IsShowingNow(popups, PopupAlias::Any));
    EXPECT_TRUE(IsShowingNow(popups, {PopupAlias::Settings, PopupAlias::Store}));
    EXPECT_FALSE(IsShowingNow(popups, {}));
}

TEST_F(PopupRequestsTest, TopPopupHasNothingAboveIt) {
    EXPECT_FALSE(IsTopLayerPopup(popups, PopupAlias::LevelUp));
    Show(PopupAlias::Store);
    OpenPopup(popups, PopupAlias::ConnectionLost);
    EXPECT_TRUE(IsTopLayerPopup(popups, PopupAlias::Store)) << "One that only waits covers nothing.";
    Show(PopupAlias::VaultProgress);
    EXPECT_TRUE(IsTopLayerPopup(popups, PopupAlias::Store)) << "Nor do news.";
    Show(PopupAlias::LevelUp, PopupLayer::Generic);
    EXPECT_FALSE(IsTopLayerPopup(popups, PopupAlias::Store));
    EXPECT_TRUE(IsTopLayerPopup(popups, PopupAlias::LevelUp));
}

TEST_F(PopupRequestsTest, KillingAllLeavesTheHintsOfTheFirstMatch) {
    Show(PopupAlias::FtueFirstMove);
    Show(PopupAlias::Store);
    OpenPopup(popups, PopupAlias::Settings);
    KillAllPopups(popups);
    EXPECT_TRUE(IsShowingNow(popups, PopupAlias::FtueFirstMove));
    EXPECT_FALSE(GetPopupEntity(popups, PopupAlias::Store)->popupRequest().Show);
    EXPECT_FALSE(GetPopupEntity(popups, PopupAlias::Settings));
}

TEST_F(PopupRequestsTest, WaitingPopupKeepsItsFirstText) {
    ShowWaiting(popups, true, {}, "Loading");
    ShowWaiting(popups, true, {}, "Buying");
    const PopupEntity& waiting = *GetPopupEntity(popups, PopupAlias::Waiting);
    EXPECT_EQ(waiting.infoMessage().Message, "Loading");
    EXPECT_TRUE(waiting.isPopupUpdated());
    ShowWaiting(popups, false);
    EXPECT_FALSE(waiting.popupRequest().Show);
}

}  // namespace game
