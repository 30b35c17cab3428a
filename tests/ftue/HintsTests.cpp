/*
 * Runs the whole client against a practice server and follows the lobby's hints from showing to
 * being used, pushed aside or given up. SetUp signs in, checks that a newcomer is left in peace,
 * then makes the player a returning one and waits for the hint about the XP bar. Each test starts
 * from that hint. Time passes only as the helpers step the client's loop.
 */
#include "WholeGame.h"
#include "contexts/Ftue.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "ftue/FtueItems.h"
#include "gameflow/GameStates.h"
#include "gameinfo/PlayerInfos.h"
#include "popups/FtuePopup.h"
#include "popups/GamePopup.h"
#include "popups/PlatformPopup.h"
#include "server/Command.h"
#include "ui/input/InputBase.h"
#include "views/TopBarPanelView.h"

namespace game {

/// A player who is back from the first match.
class HintsTests : public WholeGame {
protected:
    // A failed ASSERT in SetUp keeps the test body from running, so tests may rely on the XP hint
    // being on screen.
    void SetUp() override {
        switchedOn = {"tutorials"};
        WholeGame::SetUp();
        SignIn();
        ASSERT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::Lobby) && !gameFlow.isAppLaunchInProgress(); }));
        EXPECT_FALSE(ComesSoon(GamePopup::Any)) << "newcomers have enough to learn";
        // Stands in for a first match: only the client's record changes, through a copy that is
        // put back.
        PlayerInfoComponent player = PlayerEntity(contexts.gameInfo())->playerInfo();
        player.IsNew = false;
        PlayerEntity(contexts.gameInfo())->Put(player);
        ASSERT_TRUE(ComesSoon(FtuePopup::FtueShowXp));
    }

    // Waits up to three seconds of game time and stops as soon as the popup is on screen; one that
    // is merely pending does not count. A false answer has cost the full three seconds.
    bool ComesSoon(PopupAlias popup) {
        for (double time = 0; time < 3; time += step) {
            client->loop.Step();
            if (IsShowingNow(contexts.popup(), popup)) return true;
        }
        return false;
    }
    // Stricter than not being visible: a popup that is still pending has not gone.
    bool Goes(PopupAlias popup) {
        return Reach([&] { return !IsShowingNowOrPending(contexts.popup(), popup); });
    }
    void PlayMatch() {
        gameFlow.ReplaceGameState(GameState::Gameplay);
        // The rules need one step in the match state, or they would not notice that the player had
        // left the lobby.
        client->loop.Step();
        ReturnToLobby(gameFlow);
        ASSERT_TRUE(Reach([&] { return IsLobbyQuiet(gameFlow); }));
    }
    void TapXpBar() { Tap(ViewsLookup::TopBarPanelViewName, ViewsLookup::TopBarPanelView::XPBar); }

    /// The controls that can be touched.
    std::set<std::string> Awake() {
        std::set<std::string> awake;
        for (const InputBase* element : engine::Stage::current().FindAll<InputBase>())
            if (element->Interactable) awake.insert(element->ElementAlias);
        return awake;
    }
};

TEST_F(HintsTests, GoesWhenItsThingIsUsedAndIsNeverSeenAgain) {
    TapXpBar();
    ASSERT_TRUE(Goes(FtuePopup::FtueShowXp));
    ASSERT_TRUE(Reach([&] { return Requests("/api/tutorials/delete") == 1; }));
    // The next hint waits for another visit to the lobby, although the first is done with.
    EXPECT_FALSE(ComesSoon(GamePopup::Any)) << "one hint a visit";
    PlayMatch();
    EXPECT_TRUE(ComesSoon(FtuePopup::FtueShowSpinWidget));
}

TEST_F(HintsTests, MakesWayAndComesBack) {
    OpenPopup(contexts.popup(), PlatformPopup::Settings);
    ASSERT_TRUE(Goes(FtuePopup::FtueShowXp));
    ClosePopup(contexts.popup(), PlatformPopup::Settings);
    ASSERT_TRUE(ComesSoon(FtuePopup::FtueShowXp));

    gameFlow.ReplaceGameState(GameState::Gameplay);
    ASSERT_TRUE(Goes(FtuePopup::FtueShowXp));
    ReturnToLobby(gameFlow);
    EXPECT_TRUE(Reach([&] { return IsShowingNow(contexts.popup(), FtuePopup::FtueShowXp); }));
    // Being pushed aside is not being used, so the server is told nothing.
    EXPECT_EQ(Requests("/api/tutorials/delete"), 0);
}

TEST_F(HintsTests, WhoKeepsLeavingItThereIsNotAskedAgain) {
    TapXpBar();
    ASSERT_TRUE(Goes(FtuePopup::FtueShowXp));
    PlayMatch();
    // Opening the settings three times without using the hint's thing is enough; the fourth time
    // it stays away.
    for (int visit = 0; visit < 3; ++visit) {
        ASSERT_TRUE(ComesSoon(FtuePopup::FtueShowSpinWidget)) << visit;
        OpenPopup(contexts.popup(), PlatformPopup::Settings);
        ASSERT_TRUE(Goes(FtuePopup::FtueShowSpinWidget));
        ClosePopup(contexts.popup(), PlatformPopup::Settings);
    }
    EXPECT_FALSE(ComesSoon(FtuePopup::FtueShowSpinWidget));
}

TEST_F(HintsTests, StaysAwayIfTheServerDoesNotHearOfIt) {
    // The server refuses to record the hint, so the client has to remember by itself.
    practice::Command::Run(*server, "fail /tutorials/delete 9");
    TapXpBar();
    ASSERT_TRUE(Goes(FtuePopup::FtueShowXp));
    // Putting the same configuration in again makes the rules go through it anew. The XP bar stays
    // done, and the buy button shows that other hints are still wanted.
    contexts.gameInfo().ReplaceConfig(contexts.gameInfo().config().Config);
    client->loop.Step();
    EXPECT_FALSE(NeedToShow(contexts.ftue(), FtueActionType::XpBar));
    EXPECT_TRUE(NeedToShow(contexts.ftue(), FtueActionType::BuyButton));
}

TEST_F(HintsTests, OnlyWhatItIsAboutIsAwakeUntilItHasGoneSomehow) {
    const auto isAsleep = [&] {
        // The full set is compared, so one more control left awake would fail as well.
        return Awake() == std::set<std::string>{"AvatarButton", "CloseButton", "PopupButton", "XPBar"};
    };
    ASSERT_TRUE(Reach(isAsleep));
    // Removes the hint without it being used or closed; the other controls must wake all the same.
    KillAllPopups(contexts.popup());
    EXPECT_TRUE(Reach([&] { return Awake().contains("SettingsButton"); }));
}

}  // namespace game
