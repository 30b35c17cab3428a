/*
 * Plays the start of the whole game against a practice server: splash screen, sign-in, lobby,
 * restarts, pauses, and the popup for a lost connection. The tests set troubles on the server,
 * step the client until a condition holds, and then look at the contexts, the active scene or the
 * number of requests. Most of them depend on waiting for an intermediate state first, as an old
 * popup or scene would otherwise pass for the new one. The last test stands apart and checks only
 * how consent text is converted.
 */
#include "WholeGame.h"
#include "app/EngineServices.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/PlayerData.h"
#include "contexts/Plugins.h"
#include "engine/ui/Text.h"
#include "gameflow/GameStates.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "start/GdprFeature.h"
#include "views/ConnectionLostPopupView.h"

namespace game {

class StartTests : public WholeGame {
protected:
    using WholeGame::Reach;
    // Adds a wait for a game state to the inherited overloads. The using declaration above is
    // needed because this function would otherwise hide them.
    bool Reach(GameState state) {
        return Reach([&] { return IsIn(gameFlow, state); });
    }
};

TEST_F(StartTests, TheSplashScreenCountsUpToTheMainScene) {
    std::vector<std::string> percentages;
    // The condition also does the recording: each time it is asked, it notes the text on show,
    // until the main scene is active.
    ASSERT_TRUE(Reach([&] {
        const engine::SceneObject* text = client->loop.stage().Find("Percentage");
        if (text) percentages.push_back(text->GetComponent<engine::Text>()->text());
        return client->loop.stage().activeScene().name() == "Main";
    }));
    // Drops neighbouring repeats, so the last but one entry is the last value shown before 100 %.
    // The size check that follows also keeps that index valid.
    percentages.erase(std::unique(percentages.begin(), percentages.end()), percentages.end());
    ASSERT_GT(percentages.size(), 20u);
    EXPECT_EQ(percentages.front(), "0 %");
    EXPECT_EQ(percentages.back(), "100 %");
    EXPECT_LE(percentages[percentages.size() - 2], "81 %") << "a second, however fast the scene is there";
}

TEST_F(StartTests, WithoutAnAnswerThePlayerMayTryAgain) {
    // An error status and a successful answer that is a web page must both end in the popup. The
    // count of 100 is far more than the game's own attempts, so the trouble lasts until it is
    // cleared.
    for (const practice::Troubles::Trouble& trouble :
         {practice::Troubles::Trouble{.path = "/bootstrap", .count = 100, .status = 500},
          practice::Troubles::Trouble{.path = "/bootstrap", .count = 100, .status = 200, .body = "<html>"}}) {
        server->troubles = {};
        server->troubles.Add(trouble);
        ASSERT_TRUE(Reach([&] { return IsShowingNow(contexts.popup(), PlatformPopup::ConnectionLost); }))
            << trouble.body;
        EXPECT_FALSE(contexts.plugins().isBootstrapInitialized());
        Tap(ViewsLookup::ConnectionLostPopupViewName, ViewsLookup::ConnectionLostPopupView::ReloadButton);
        // The next round may only begin once the game has started over, or it could find the popup
        // of this one.
        ASSERT_TRUE(Reach([&] { return client->loop.stage().activeScene().name() == "Splash"; }));
    }
    server->troubles = {};
    EXPECT_TRUE(Reach(GameState::SignIn));
}

TEST_F(StartTests, AFailureWhileTheGameStartsOverDoesNotSilenceTheNext) {
    server->troubles.Add({.path = "/bootstrap", .count = 100, .status = 500});
    // Starts the game over when a single attempt is left, so the failure of the old start and that
    // of the new one come close together. The popup still has to appear.
    ASSERT_TRUE(Reach([&] { return Requests("/api/bootstrap") == 8; }));
    gameFlow.ReplaceGameState(GameState::ExitGame);
    ASSERT_TRUE(Reach([&] { return client->loop.stage().activeScene().name() == "Splash"; }));
    EXPECT_EQ(Requests("/api/bootstrap"), 8) << "the ninth is the last";
    EXPECT_TRUE(Reach([&] { return IsShowingNow(contexts.popup(), PlatformPopup::ConnectionLost); }));
}

TEST_F(StartTests, WhenTheNetworkIsBackTheGameGoesOnByItself) {
    const auto isTold = [&] { return IsShowingNow(contexts.popup(), PlatformPopup::ConnectionLost); };
    server->CutOff(12);
    ASSERT_TRUE(Reach(isTold));
    // No button is tapped here or below: the popup has to go away without the player.
    EXPECT_TRUE(Reach([&] { return gameFlow.isShowSignIn() && !isTold(); }));
    server->troubles.Add({.path = "/getConfig", .count = 3, .status = 500});
    SignIn();
    server->CutOff(8);
    ASSERT_TRUE(Reach(isTold)) << "no login";
    EXPECT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::Lobby) && !isTold(); }));
}

TEST_F(StartTests, TheServerHearsWhatHasLedThePlayerHere) {
    SignIn();
    ASSERT_TRUE(Reach(GameState::Lobby));
    // Reaching the lobby may have sent this request already, so only the difference counts.
    const int before = Requests("/api/mobile/source/set");
    contexts.plugins().CreateEntity().AddMarketingSource(MarketingSourcePriorityEnum::Coupon, "Coupon", "17");
    EXPECT_TRUE(Reach([&] { return Requests("/api/mobile/source/set") == before + 1; }));
}

TEST_F(StartTests, ALobbyWithoutBoardsOrAPlayerIsNotEntered) {
    const auto isTold = [&] { return IsShowingNow(contexts.popup(), PlatformPopup::ConnectionLost); };
    // Each trouble empties one key in an answer to /getConfig. Every one costs the player one
    // popup and one reload, so the lobby comes after the third.
    server->troubles.Add({.path = "/getConfig", .key = "levels", .value = "[]"});
    server->troubles.Add({.path = "/getConfig", .key = "user_id", .value = "[]"});
    server->troubles.Add({.path = "/getConfig", .key = "user_info", .value = "[]"});
    SignIn();
    for (int trouble = 0; trouble < 3; ++trouble) {
        ASSERT_TRUE(Reach(isTold)) << trouble;
        Tap(ViewsLookup::ConnectionLostPopupViewName, ViewsLookup::ConnectionLostPopupView::ReloadButton);
        // Waits until the popup is gone, since the next round would otherwise take it for its own.
        ASSERT_TRUE(Reach([&] { return !isTold(); }));
    }
    EXPECT_TRUE(Reach(GameState::Lobby));
}

TEST_F(StartTests, InTheLobbyTheGameKnowsAllItNeeds) {
    SignIn();
    ASSERT_TRUE(Reach(GameState::Lobby));
    EXPECT_GT(Coins(contexts.playerData()), 0);
    EXPECT_GE(GetDefaultBoardsAmount(contexts.gameInfo()), 4);
    EXPECT_GT(contexts.gameInfo().GetGroup(GameInfoMatcher::UserXpRule()).count(), 0);
    EXPECT_FALSE(gameFlow.settingsContactUs().URL.empty());
    EXPECT_TRUE(contexts.gameInfo().isSrApiConnect());
}

TEST_F(StartTests, AGameThatIsKilledForgetsNothing) {
    ASSERT_TRUE(Reach(GameState::SignIn));
    const std::string file = contexts.dI().application()->dataPath() + "/preferences";
    contexts.dI().playerPrefs()->SetInt("ShareEnabled", 1);
    // The client keeps running, so nothing is written by closing it. The second Preferences object
    // reads only what the frames have put into the file by then.
    for (int frame = 0; frame < 60; ++frame) client->loop.Step();
    EXPECT_EQ(engine::Preferences(file).GetInt("ShareEnabled"), 1);
}

TEST_F(StartTests, FromTheLobbyTheGameCanStartOver) {
    SignIn();
    ASSERT_TRUE(Reach(GameState::Lobby));
    // The second round shows that a restart leaves the game able to restart again.
    for (int i = 0; i < 2; ++i) {
        gameFlow.ReplaceGameState(GameState::ExitGame);
        ASSERT_TRUE(Reach([&] { return client->loop.stage().activeScene().name() == "Splash"; }));
        ASSERT_TRUE(Reach(GameState::Lobby)) << "the server knows the guest by now";
        // A restart must replace the configuration: a leftover one would make this 2.
        EXPECT_EQ(contexts.gameInfo().GetGroup(GameInfoMatcher::Config()).count(), 1u);
    }
}

// The picture takes three starts: the first learns of it from the configuration, the second
// downloads it once, and the third has it without a request.
TEST_F(StartTests, APictureOfTheServerIsThereFromTheStartAfterNext) {
    const auto downloads = [&] { return Requests("/art/backgrounds/late.png"); };
    SignIn();
    ASSERT_TRUE(Reach(GameState::Lobby));
    EXPECT_EQ(downloads(), 0) << "the configuration came too late";

    Start();
    ASSERT_TRUE(Reach([&] { return contexts.gameResources().hasPreloaderBackground(); }));
    EXPECT_EQ(downloads(), 1);
    ASSERT_TRUE(Reach(GameState::Lobby));
    // The background is held only for the preloader and is gone by the lobby.
    EXPECT_FALSE(contexts.gameResources().hasPreloaderBackground());

    Start();
    ASSERT_TRUE(Reach(GameState::Initialising));
    EXPECT_TRUE(contexts.gameResources().hasPreloaderBackground());
    ASSERT_TRUE(Reach(GameState::Lobby));
    // The count begins anew with each start, as it was 1 in the one before. So 0 means that the
    // picture was kept from then.
    EXPECT_EQ(downloads(), 0);
}

TEST_F(StartTests, TheGameRestsWhileItIsMinimised) {
    engine::Stage& stage = client->loop.stage();
    const auto pauses = [&] { return contexts.input().GetGroup(InputMatcher::ApplicationPause()).count(); };
    ASSERT_TRUE(Reach(GameState::SignIn));
    // A pause leaves an entity behind only once the player is signed in.
    stage.Pause(true);
    EXPECT_EQ(pauses(), 0u) << "nobody has signed in";
    stage.Pause(false);

    SignIn();
    ASSERT_TRUE(Reach(GameState::Lobby));
    stage.Pause(true);
    ASSERT_EQ(pauses(), 1u);
    const std::int64_t time = gameFlow.gameTimeMilliseconds().Time;
    // Steps go on during the pause, but the game time must not move with them.
    for (int frame = 0; frame < 90; ++frame) client->loop.Step();
    EXPECT_EQ(gameFlow.gameTimeMilliseconds().Time, time);

    stage.Pause(false);
    // Resuming changes the same entity at once, without a step. The 90 steps of the pause come to
    // 3 between TimeIn and TimeOut.
    const ApplicationPauseComponent& pause =
        contexts.input().GetGroup(InputMatcher::ApplicationPause()).single()->applicationPause();
    EXPECT_FALSE(pause.Value);
    EXPECT_EQ(pause.TimeOut - pause.TimeIn, 3);
    client->loop.Step();
    EXPECT_GT(gameFlow.gameTimeMilliseconds().Time, time);
    // The finished pause can be seen for one step and is removed in the next, so the reference
    // above must not be used after this.
    client->loop.Step();
    EXPECT_EQ(pauses(), 0u) << "the next pause would be taken for this one";
}

TEST(ConsentTextTest, LinksOfAWebPageBecomeOurs) {
    EXPECT_EQ(ConvertTagsToLinks("Hello"), "Hello");
    // The event: prefix is dropped from a target, while a web address stays whole. A line break
    // tag becomes a newline, the alignment of the paragraph becomes a tag of its own, and the
    // target attribute disappears.
    EXPECT_EQ(ConvertTagsToLinks("<p align='center'>Our <a href='event:gdpr'>policy</a><br/>and "
                                 "<a target='_blank' href='https://example.com/a'>terms</a></p>"),
              "<align=\"center\">Our <link=\"gdpr\">policy</u></color></link>\nand "
              "<link=\"https://example.com/a\">terms</u></color></link></align>");
    // A tag that never closes is passed through unchanged.
    EXPECT_EQ(ConvertTagsToLinks("<a href='event:gdpr"), "<a href='event:gdpr") << "cut off";
}

}  // namespace game
