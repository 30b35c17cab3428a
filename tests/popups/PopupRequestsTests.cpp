/*
 * Checks how popups are asked for, looked up, closed and ranked, on a bare PopupContext with no
 * views and no running systems. A popup is an entity whose request carries a Show flag, while a
 * separate flag says that it is on the screen. The tests set that second flag by hand, so they can
 * tell a waiting popup from a showing or a closing one.
 */
#include "popups/PopupRequests.h"

#include <gtest/gtest.h>

#include "contexts/Popup.h"
#include "popups/EconomyPopup.h"
#include "popups/FtuePopup.h"
#include "popups/GamePopup.h"
#include "popups/MatchPopup.h"
#include "popups/PlatformPopup.h"

namespace game {

struct PopupRequestsTest : testing::Test {
    // The result of OpenPopup is dereferenced at once, so the alias must have no pending request
    // yet: a second ask gives null.
    PopupEntity& Show(PopupAlias alias, std::optional<PopupLayer> layer = {}) {
        PopupEntity& popup = *OpenPopup(popups, alias, {}, layer);
        popup.isPopupShowing(true);
        return popup;
    }
    std::size_t count() { return popups.GetGroup(PopupMatcher::PopupRequest()).count(); }

    PopupContext popups;
};

TEST_F(PopupRequestsTest, PopupIsAskedForOnce) {
    EXPECT_TRUE(OpenPopup(popups, EconomyPopup::Store));
    EXPECT_FALSE(OpenPopup(popups, EconomyPopup::Store));
    EXPECT_TRUE(IsPending(popups, EconomyPopup::Store));
    EXPECT_TRUE(ClosePopup(popups, EconomyPopup::Store, {}, true));
    EXPECT_FALSE(ClosePopup(popups, EconomyPopup::Store));
    EXPECT_TRUE(GetPopupEntity(popups, EconomyPopup::Store)->isPopupClosedByCloseButtonClick());
    EXPECT_TRUE(OpenPopup(popups, EconomyPopup::Store)) << "The closing one doesn't stand in the way.";
    // Closing only drops the Show flag and the entity stays, so the closed store and the new one
    // make 1 + 1 = 2.
    EXPECT_EQ(count(), 2u);
}

TEST_F(PopupRequestsTest, OneOnTheScreenIsClosedBeforeOneThatWaits) {
    // Made first, so a search that simply took the oldest request would close this one and the
    // test would fail.
    PopupEntity& waiting = popups.CreateEntity();
    waiting.AddPopupRequest(GamePopup::InfoModalPopup, true);
    PopupEntity& showing = ShowInfoModalPopup(popups, "Body", "Title", "OK");
    showing.isPopupShowing(true);
    ClosePopup(popups, GamePopup::InfoModalPopup);
    EXPECT_FALSE(showing.popupRequest().Show);
    // The lookup passes over the closed popup as long as another one with the same alias is still
    // wanted.
    EXPECT_EQ(GetPopupEntity(popups, GamePopup::InfoModalPopup), &waiting);
}

TEST_F(PopupRequestsTest, AnyAsksForEveryPopup) {
    EXPECT_FALSE(IsShowingNow(popups, GamePopup::Any));
    OpenPopup(popups, PlatformPopup::Settings);
    EXPECT_FALSE(IsShowingNow(popups, GamePopup::Any));
    Show(EconomyPopup::Store);
    EXPECT_TRUE(IsShowingNow(popups, GamePopup::Any));
    // One showing popup in the list is enough: Settings still waits, but Store is on the screen.
    EXPECT_TRUE(IsShowingNow(popups, {PlatformPopup::Settings, EconomyPopup::Store}));
    EXPECT_FALSE(IsShowingNow(popups, {}));
}

TEST_F(PopupRequestsTest, TopPopupHasNothingAboveIt) {
    EXPECT_FALSE(IsTopLayerPopup(popups, MatchPopup::LevelUp));
    Show(EconomyPopup::Store);
    OpenPopup(popups, PlatformPopup::ConnectionLost);
    EXPECT_TRUE(IsTopLayerPopup(popups, EconomyPopup::Store)) << "One that only waits covers nothing.";
    Show(EconomyPopup::VaultProgress);
    EXPECT_TRUE(IsTopLayerPopup(popups, EconomyPopup::Store)) << "Nor do news.";
    // The layer is given here, so the outcome doesn't depend on the default layer of LevelUp.
    Show(MatchPopup::LevelUp, PopupLayer::Generic);
    EXPECT_FALSE(IsTopLayerPopup(popups, EconomyPopup::Store));
    EXPECT_TRUE(IsTopLayerPopup(popups, MatchPopup::LevelUp));
}

TEST_F(PopupRequestsTest, KillingAllLeavesTheHintsOfTheFirstMatch) {
    Show(FtuePopup::FtueFirstMove);
    Show(EconomyPopup::Store);
    OpenPopup(popups, PlatformPopup::Settings);
    KillAllPopups(popups);
    EXPECT_TRUE(IsShowingNow(popups, FtuePopup::FtueFirstMove));
    // A showing popup is only asked to close and its entity remains, whereas Settings, which never
    // got to the screen, is gone at once.
    EXPECT_FALSE(GetPopupEntity(popups, EconomyPopup::Store)->popupRequest().Show);
    EXPECT_FALSE(GetPopupEntity(popups, PlatformPopup::Settings));
}

TEST_F(PopupRequestsTest, WaitingPopupKeepsItsFirstText) {
    ShowWaiting(popups, true, {}, "Loading");
    ShowWaiting(popups, true, {}, "Buying");
    const PopupEntity& waiting = *GetPopupEntity(popups, GamePopup::Waiting);
    EXPECT_EQ(waiting.infoMessage().Message, "Loading");
    EXPECT_TRUE(waiting.isPopupUpdated());
    ShowWaiting(popups, false);
    EXPECT_FALSE(waiting.popupRequest().Show);
}

}  // namespace game
