/*
 * Checks the states of the game from its start to its end, and the watchers around them: the
 * clock, the loading bar, the page that hosts the game, the screen mode and the session. Most
 * tests change a component, step the systems and read the state or flag that follows. Many rules
 * here depend on time, so the steps are chosen to fall just short of a limit and then just past
 * it.
 */
#include "contexts/AppStart.h"
#include "contexts/Input.h"
#include "contexts/Matching.h"
#include "contexts/Purchases.h"
#include "gameflow/GameFlow.h"
#include "popups/PlatformPopup.h"
#include "util/Enum.h"

namespace game {

using testing::ElementsAre;

FeatureRules PreloadingCompleteFeature, NotifyJsForGameStatesFeature;

class GameStateTests : public GameFlowTests {
protected:
    GameStateTests() {
        systems.Add(PreloadingCompleteFeature, contexts);
        systems.Initialize();
    }
};

TEST_F(GameStateTests, TheGameGoesFromItsStartToTheLobby) {
    EXPECT_TRUE(IsIn(gameFlow, GameState::Initialising));
    gameFlow.isShowSignIn(true);  // the player decides, not the game
    contexts.appStart().ReplaceCurrentState(StartState::ThirdPartyReady);
    Step();
    EXPECT_TRUE(IsIn(gameFlow, GameState::SignIn));

    Enter(GameState::Preloader);
    GameFlowEntity& first = gameFlow.CreateEntity();
    GameFlowEntity& second = gameFlow.CreateEntity();
    first.isPreloaderLoading(true);
    second.isPreloaderLoading(true);
    // The systems have to see both loaders before one goes, so that the wait for the second is
    // really tested.
    Step();
    first.Destroy();
    Step(2);
    EXPECT_TRUE(IsIn(gameFlow, GameState::Preloader)) << "something is still loading";
    second.Destroy();
    // The lobby follows about a second after the last loader has gone: not yet after .9 seconds,
    // but by 1.2.
    Step(.9);
    EXPECT_TRUE(IsIn(gameFlow, GameState::Preloader));
    Step(.3);
    EXPECT_TRUE(IsIn(gameFlow, GameState::Lobby));
}

TEST_F(GameStateTests, AGameThatIsLeftWhileItLoadsDoesNotComeBack) {
    Enter(GameState::Preloader);
    GameFlowEntity& loading = gameFlow.CreateEntity();
    loading.isPreloaderLoading(true);
    // With the last loader gone, the delayed move to the lobby is under way. Leaving for ExitGame
    // must cancel it, or the player would be pulled back a second later.
    loading.Destroy();
    Step();
    Enter(GameState::ExitGame);
    Step(2);
    EXPECT_TRUE(IsIn(gameFlow, GameState::ExitGame));
}

TEST_F(GameStateTests, TheClockCountsFramesAndWholeSeconds) {
    Step(.5);
    // Whole seconds are cut, not rounded: .5 gives 0, and 2.5 in all gives 2. The milliseconds
    // keep the full 500.
    EXPECT_EQ(gameFlow.gameTime().Time, 0);
    EXPECT_EQ(gameFlow.gameTimeMilliseconds().Time, 500);
    EXPECT_NEAR(gameFlow.gameDeltaTime().TimeDelta, .1, 1e-5);
    Step(2);
    EXPECT_EQ(gameFlow.gameTime().Time, 2);
}

TEST_F(GameStateTests, ReloadingStartsAnewFromTheSplashScreen) {
    contexts.gameInfo().isSrApiConnect(true);
    OpenPopup(contexts.popup(), PlatformPopup::Settings);
    gameFlow.isReloadApplication(true);
    Step();
    EXPECT_TRUE(IsIn(gameFlow, GameState::ExitGame));
    EXPECT_FALSE(contexts.gameInfo().isSrApiConnect());
    EXPECT_FALSE(IsOpen(PlatformPopup::Settings));
    // The state, the connection flag and the popups change in the first frame, but the scene
    // waits: nothing is loaded after .4 seconds in all, and the splash screen has been asked for
    // by .7.
    Step(.3);
    EXPECT_TRUE(scenes.loaded.empty());
    Step(.3);
    EXPECT_THAT(scenes.loaded, ElementsAre("Splash"));
}

TEST_F(GameStateTests, ThePageAroundTheGameHearsHowFarItHasCome) {
    application.hasPage = true;
    // Added by this test alone, after the fixture has already called Initialize.
    systems.Add(NotifyJsForGameStatesFeature, contexts);
    const std::string changed = "page.backgammon.stateChanged";
    // The order matters. The first lobby also reports that the game has loaded, while the last one
    // doesn't repeat it. The preloader reports nothing, and BlackJack is reported as the lobby.
    const std::pair<GameState, std::vector<std::string>> cases[] = {
        {GameState::Preloader, {}},
        {GameState::Lobby, {"page.backgammon.flashLoaded()", changed + "(\"StateLobbyView\")"}},
        {GameState::Challenge, {changed + "(\"StateChallengeView\")"}},
        {GameState::Gameplay, {changed + "(\"OneOnOneStateGameView\")"}},
        {GameState::BlackJack, {changed + "(\"StateLobbyView\")"}},
        {GameState::Lobby, {changed + "(\"StateLobbyView\")"}},
    };
    for (const auto& [state, calls] : cases) {
        Enter(state);
        // The exchange empties the list, so a round sees the calls of its own state alone.
        EXPECT_EQ(std::exchange(application.calls, {}), calls) << ToText(state);
    }
    // With a page around it, the game asks the page to reload and stays in its state, instead of
    // going through ExitGame to the splash screen.
    gameFlow.isReloadApplication(true);
    Step();
    EXPECT_THAT(application.calls, ElementsAre("page.backgammon.reloadPage()"));
    EXPECT_TRUE(IsIn(gameFlow, GameState::Lobby)) << "the page starts the game anew";
}

TEST_F(GameStateTests, ThePagesButtonsRestOnTheWayToAMatch) {
    MatchingContext& matching = contexts.matching();
    // Runs a frame before reading, as the flag is worked out by the systems and not at the moment
    // the state changes.
    const auto isBlocked = [&] {
        Step();
        return gameFlow.isBlockJsTopPanelButtons();
    };
    matching.ReplaceMatchingFlow(MatchingState::FindingOpponent);
    EXPECT_TRUE(isBlocked());
    matching.ReplaceMatchingFlow(MatchingState::Active);
    EXPECT_FALSE(isBlocked());
    // The launch blocks the buttons by itself, although the matching state no longer does.
    gameFlow.isAppLaunchInProgress(true);
    EXPECT_TRUE(isBlocked());
    gameFlow.isAppLaunchInProgress(false);
    EXPECT_FALSE(isBlocked());
}

TEST_F(GameStateTests, TheBarMovesTowardsItsMilestone) {
    ReplacePreloadedPercent(gameFlow, Graduate::SignIn);
    const float signedIn = gameFlow.preloadedPercent().Value;
    // Only the limits and the direction are fixed here: at most .36 after signing in, then no step
    // back and at most .67 after logging in.
    EXPECT_THAT(signedIn, testing::AllOf(testing::Ge(0), testing::Le(.36f)));
    ReplacePreloadedPercent(gameFlow, Graduate::LoggedIn);
    EXPECT_THAT(gameFlow.preloadedPercent().Value, testing::AllOf(testing::Ge(signedIn), testing::Le(.67f)));
}

TEST_F(GameStateTests, TheScreenModeSwitchesOnceASecond) {
    // Waits, asks for the switch, then gives it .2 seconds to take effect. That time counts
    // towards the next call: .2 + .4 = .6 seconds after the first switch is too early, and the
    // request is ignored.
    const auto isFullAfter = [&](double seconds) {
        Step(seconds);
        SwitchFullScreen(gameFlow);
        Step(.2);
        EXPECT_EQ(gameFlow.isFullscreenModeEnabled(), screen.isFull);
        return screen.isFull;
    };
    EXPECT_TRUE(isFullAfter(.1));
    EXPECT_TRUE(isFullAfter(.4));
    EXPECT_FALSE(isFullAfter(1));

    Step(2);
    // The window changes without SwitchFullScreen being called. That starts the same one-second
    // pause, so a request .6 seconds later leaves the mode alone.
    screen.isFull = true;
    EXPECT_TRUE(isFullAfter(.6)) << "less than a second after the window changed by itself";
    EXPECT_FALSE(isFullAfter(1));
}

TEST_F(GameStateTests, AnExpiredSessionIsToldOnEveryScreen) {
    Enter(GameState::Lobby);
    OpenPopup(contexts.popup(), PlatformPopup::Settings);
    gameFlow.ReplaceSessionExpired(SessionExpiredType::NotAutorized);
    Step();
    EXPECT_FALSE(IsOpen(PlatformPopup::Settings));
    EXPECT_TRUE(IsOpen(PlatformPopup::SessionExpired));

    // Even after the popup has been removed, entering another state must bring it back, because
    // the session is still expired.
    KillAllPopups(contexts.popup());
    Enter(GameState::Gameplay);
    EXPECT_TRUE(IsOpen(PlatformPopup::SessionExpired));
}

TEST_F(GameStateTests, OnlyPlayersWhoDoNothingLoseTheirSession) {
    ConfigSignature config;
    config.Ftrs = std::make_shared<Ftrs>();
    config.Ftrs->Idletime = {true, 1};
    Configure(config);
    // The input in the middle starts the count again: 100 seconds pass in all, but just 50 since
    // the click. The last step makes it 62, so the limit set by this config lies between 50 and 62
    // seconds.
    Step(50);
    contexts.input().CreateEntity().AddInputEvent(1, "", 2, InputEventType::PointerClick, nullptr);
    Step(50);
    EXPECT_FALSE(gameFlow.hasSessionExpired());
    Step(12);
    EXPECT_EQ(gameFlow.sessionExpired().ExpirationType, SessionExpiredType::IdleTime);
}

TEST_F(GameStateTests, AStoreCoversTheGameUntilThePurchaseEndsInAnyWay) {
    contexts.gameInfo().CreateEntity().AddSendPurchaseRequest(nullptr);
    Step();
    EXPECT_TRUE(gameFlow.isApplicationHovered());
    // A purchase the user cancels must lift the cover just as a completed one would.
    contexts.purchases().ReplacePurchasedProduct("p", "", "", false, StoreFailureReason::UserCancelled);
    Step();
    EXPECT_FALSE(gameFlow.isApplicationHovered());
}

TEST_F(GameStateTests, AnAccountInUseElsewhereAsksOnce) {
    gameFlow.isSwitchSessionEvent(true);
    Step();
    EXPECT_TRUE(IsOpen(PlatformPopup::SwitchSessionPopup));
    EXPECT_TRUE(gameFlow.isBlockJsTopPanelButtons());
    // The event is used up when the popup is asked for, so later frames don't ask again.
    EXPECT_FALSE(gameFlow.isSwitchSessionEvent());
}

}  // namespace game
