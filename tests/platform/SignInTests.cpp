/*
 * Plays the whole game against a practice server, from the sign-in screen through consent to the
 * lobby, and back again when an account is changed, revoked or deleted. Tests tap on views and
 * wait with Reach() until the contexts show the result. When Facebook, Google or Apple matter,
 * OpenProviders() has to be called after each start of the game, also after one that the game
 * makes by itself through ExitGame, because a new start sets up its own services.
 */
#include "Providers.h"
#include "WholeGame.h"
#include "app/EngineServices.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Matching.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/platform/Codecs.h"
#include "gameflow/GameStates.h"
#include "gameinfo/Profiles.h"
#include "platform/account/Account.h"
#include "platform/login/LoginService.h"
#include "popups/GamePopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "practice/Account.h"
#include "util/PlayerPrefsEnum.h"
#include "views/ConsentPopupView.h"
#include "views/OneButtonPopupView.h"
#include "views/ProfileView.h"
#include "views/SettingsPopupView.h"
#include "views/SignInView.h"
#include "views/TwoButtonsPopupView.h"

namespace game {

class SignInTests : public WholeGame {
protected:
    // Both are needed: the flag says that the player has to choose, the state that the game has
    // got there.
    bool IsAsked() { return gameFlow.isShowSignIn() && IsIn(gameFlow, GameState::SignIn); }
    bool IsOpen(PopupAlias popup) { return IsShowingNowOrPending(contexts.popup(), popup); }
    // A profile alone isn't enough, the connection must stand as well.
    bool IsPlaying() { return IsPlayerProfileExist(contexts.playerData()) && contexts.gameInfo().isSrApiConnect(); }
    // Reads the profile, so it belongs after a wait for IsPlaying().
    std::int64_t PlayerId() { return PlayerProfile(contexts.playerData()).id().Value; }

    /// For the first time, so that the player is asked for consent.
    void Choose(int login) {
        ASSERT_TRUE(Reach([&] { return IsAsked(); }));
        Tap(ViewsLookup::SignInViewName, login);
        ASSERT_TRUE(Reach([&] { return IsOpen(PlatformPopup::ConsentPopup); }));
    }
    void Agree() { Tap(ViewsLookup::ConsentPopupViewName, ViewsLookup::ConsentPopupView::Accept); }

    void Press(PopupAlias popup, int view, int element) {
        ASSERT_TRUE(Reach([&] { return IsShowingNow(contexts.popup(), popup); }));
        Tap(view, element);
        // Waits until the popup has gone, so that a second Press() of the same kind can't hit the
        // popup that is just closing.
        ASSERT_TRUE(Reach([&] { return !IsShowingNow(contexts.popup(), popup); }));
    }

    /// Takes the place of the services that can't be reached, at each start of the game.
    void OpenProviders() {
        server->switches["googlelogin"] = true;
        // Otherwise the answer is there before them.
        server->troubles.Add({.path = "/bootstrap", .delay = 2});
        // The right moment is short: the game's own services must be in place, or they would
        // replace these, and the bootstrap must not be done yet, or the game would already have
        // used them. The delayed answer keeps this gap open.
        ASSERT_TRUE(Reach(
            [&] { return contexts.plugins().facebookService() && !contexts.plugins().isBootstrapInitialized(); }));
        // The new services enter the context before the assignment destroys the old ones, so the
        // context never points to services that are gone.
        providers = std::make_unique<Providers>(contexts.plugins());
    }

    /// Google knows the player already, but isn't chosen.
    void EnterLobbyAsGuest() {
        OpenProviders();
        // Makes isAllowedToAutoLogin() answer false.
        providers->google.isFirstLogin = false;
        Choose(ViewsLookup::SignInView::PlayAsGuest);
        Agree();
        ASSERT_TRUE(Reach([&] { return IsPlaying() && IsIn(gameFlow, GameState::Lobby); }));
    }

    std::unique_ptr<Providers> providers;
};

TEST_F(SignInTests, AGuestAgreesOnceAndIsKnownFromThenOn) {
    Choose(ViewsLookup::SignInView::PlayAsGuest);
    EXPECT_EQ(Requests("/api/mobile/login"), 0) << "not without consent";
    Agree();
    ASSERT_TRUE(Reach([&] { return IsPlaying(); }));
    EXPECT_FALSE(gameFlow.isShowSignIn());
    EXPECT_GT(Coins(contexts.playerData()), 0);
    const std::int64_t id = PlayerId();

    Start();
    // Waits for either outcome, so that being asked again shows up in the next check and not as a
    // wait that runs out.
    ASSERT_TRUE(Reach([&] { return IsAsked() || IsPlaying(); }));
    EXPECT_FALSE(IsAsked());
    EXPECT_FALSE(IsOpen(PlatformPopup::ConsentPopup));
    EXPECT_EQ(PlayerId(), id);
}

TEST_F(SignInTests, NobodyIsLetInWithoutConsent) {
    // With this switch the consent popup comes without a tap on the sign-in screen. Closing it
    // must count as a refusal: the game goes back to asking and sends no login.
    server->switches["silentlogin"] = true;
    ASSERT_TRUE(Reach([&] { return IsOpen(PlatformPopup::ConsentPopup); }));
    ClosePopup(contexts.popup(), PlatformPopup::ConsentPopup);
    Choose(ViewsLookup::SignInView::PlayAsGuest);
    EXPECT_EQ(Requests("/api/mobile/login"), 0);
    Agree();
    EXPECT_TRUE(Reach([&] { return IsPlaying(); }));
}

TEST_F(SignInTests, WhoCannotSignInMayTryAgain) {
    // Three ways to fail: a server error, an answer that isn't JSON, and a proper answer that says
    // no. A trouble with a count of 3 spoils three requests in a row.
    const practice::Troubles::Trouble troubles[] = {
        {.path = "/mobile/login", .count = 3, .status = 500},
        {.path = "/mobile/login", .count = 3, .status = 200, .body = "<html>"},
        {.path = "/mobile/login", .status = 200, .body = R"({"status":"error","message":"full"})"}};
    Choose(ViewsLookup::SignInView::PlayAsGuest);
    // Added before consent is given, because the login is sent as soon as it is.
    server->troubles.Add(troubles[0]);
    Agree();
    for (int i = 1; i <= 3; ++i) {
        // First the screen has to go, which means that the attempt has begun, and then to come
        // back. Without the first wait the second would be met by the old screen.
        ASSERT_TRUE(Reach([&] { return !IsAsked(); })) << i;
        ASSERT_TRUE(Reach([&] { return IsAsked(); })) << i;
        // Rounds 1 and 2 prepare troubles[1] and troubles[2] for the tap that follows; round 3
        // adds none, so the fourth attempt gets through.
        if (i < 3) server->troubles.Add(troubles[i]);
        Tap(ViewsLookup::SignInViewName, ViewsLookup::SignInView::PlayAsGuest);
    }
    EXPECT_TRUE(Reach([&] { return IsPlaying(); }));
}

TEST_F(SignInTests, GuestsDoNotDependOnOtherServices) {
    OpenProviders();
    // Facebook refuses, and Google takes the login but holds back its token, so the choice of
    // Facebook leads back to the sign-in screen.
    providers->facebook.isOpen = false;
    providers->google.isSlow = true;
    Choose(ViewsLookup::SignInView::LogInFacebook);
    Agree();
    ASSERT_TRUE(Reach([&] { return !IsAsked(); }));
    ASSERT_TRUE(Reach([&] { return IsAsked(); })) << "Google never gives its token";
    Tap(ViewsLookup::SignInViewName, ViewsLookup::SignInView::PlayAsGuest);
    ASSERT_TRUE(Reach([&] { return IsPlaying(); }));
    // The guest's login goes to its own address; the one for profiles of other services must not
    // be called at all.
    EXPECT_EQ(Requests("/api/mobile/login/general"), 0);
}

TEST_F(SignInTests, AnOlderAccountCanTakeThePlaceOfTheGuests) {
    EnterLobbyAsGuest();
    practice::Player& older = server->players.Create();
    // The server knows an account by the hash of its token, so this has to be the text that
    // Providers::Facebook::GetToken() returns.
    older.Get<practice::Account>().Logins = {"Facebook " + engine::Md5("f-token")};
    const std::int64_t id = older.id();

    contexts.plugins().loginService()->InitiateLogin({LoginType::Facebook}, true);
    ASSERT_TRUE(Reach([&] { return IsOpen(PlatformPopup::SelectAccountPopup); }));
    // The id picks the row of the older account, as the popup offers more than one.
    Tap(ViewsLookup::ProfileViewName, ViewsLookup::ProfileView::PlayCurrent, std::to_string(id));
    ASSERT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::ExitGame); }));

    // The game starts anew by itself after ExitGame, so there is no Start() here, but the new run
    // needs its providers again.
    OpenProviders();
    ASSERT_TRUE(Reach([&] { return IsPlaying(); }));
    EXPECT_EQ(PlayerId(), id);
    EXPECT_EQ(Requests("/api/mobile/login/general"), 2) << "the new start goes on with the same session";

    // Spoils the stored session with text that isn't complete JSON. The next start has to do
    // without it and log in again, and must still find the same player.
    contexts.dI().playerPrefs()->SetString(PlayerPrefsEnum::AuthResponse, "{");
    Start();
    OpenProviders();
    ASSERT_TRUE(Reach([&] { return IsPlaying(); }));
    EXPECT_EQ(PlayerId(), id) << "nobody is asked twice";
    EXPECT_EQ(Requests("/api/mobile/login/general"), 1) << "the kept session can't be read";
}

TEST_F(SignInTests, WhoeverTookLongToSignInIsStillLetIn) {
    EnterLobbyAsGuest();
    // The login is finished on the side of the service while the guest is already in the lobby.
    // The game has to notice the flag and start again with the new profile.
    providers->facebook.LogIn();
    ASSERT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::ExitGame); }));
    OpenProviders();
    ASSERT_TRUE(Reach([&] { return IsPlaying(); }));
    EXPECT_TRUE(contexts.plugins().loginService()->HasProfile(LoginType::Facebook));
}

TEST_F(SignInTests, NobodyIsTakenFromTheWayToAMatch) {
    EnterLobbyAsGuest();
    const int before = Requests("/api/mobile/login/general");
    // Has to be set before the login, since the rules look at it when the logged-in flag changes.
    contexts.matching().ReplaceMatchingFlow(MatchingState::FindingOpponent);
    providers->facebook.LogIn();
    // That nothing happens can't be waited for, so the test gives the game 60 frames in which a
    // request could have gone out.
    for (int frame = 0; frame < 60; ++frame) client->loop.Step();
    EXPECT_EQ(Requests("/api/mobile/login/general"), before);
}

TEST_F(SignInTests, TheSettingsSignInAndOut) {
    const auto signedInWith = [&] { return contexts.plugins().loginService()->activeProfiles(); };
    const auto touchSwitch = [&] {
        Tap(ViewsLookup::SettingsPopupViewName, ViewsLookup::SettingsPopupView::FbLogInToggle);
        // One step lets the game handle the tap before the profiles are compared.
        client->loop.Step();
    };
    OpenProviders();
    providers->google.isFirstLogin = false;
    Choose(ViewsLookup::SignInView::PlayAsGuest);
    Agree();
    // The same switch is used twice: the first round adds Facebook to the guest, the second takes
    // it away. Each round ends with a new start, so the next one begins by waiting for the lobby.
    for (const auto& expected : {std::vector{LoginType::Guest, LoginType::Facebook}, std::vector{LoginType::Guest}}) {
        ASSERT_TRUE(Reach([&] { return IsPlaying() && IsIn(gameFlow, GameState::Lobby); }));
        touchSwitch();
        // This tap comes while the popup is closed and must do nothing; a switch that did react
        // would turn the real tap below into the opposite.
        EXPECT_NE(signedInWith(), expected) << "not before the settings are open";

        OpenPopup(contexts.popup(), PlatformPopup::Settings);
        ASSERT_TRUE(Reach([&] { return IsShowingNow(contexts.popup(), PlatformPopup::Settings); }));
        touchSwitch();
        ASSERT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::ExitGame); })) << "the game starts anew";
        EXPECT_EQ(signedInWith(), expected);
        OpenProviders();
    }
}

TEST_F(SignInTests, WhoeverRevokesAccessGoesOnAsAGuest) {
    const auto revoke = [&] {
        Tap(ViewsLookup::SettingsPopupViewName, ViewsLookup::SettingsPopupView::RevokeButton);
        // The game asks twice, each time with the same kind of popup, and the left button agrees.
        for (int times = 0; times < 2; ++times)
            Press(GamePopup::TwoButtonsPopup, ViewsLookup::TwoButtonsPopupViewName,
                  ViewsLookup::TwoButtonsPopupView::LeftButton);
    };
    OpenProviders();
    Choose(ViewsLookup::SignInView::LogInFacebook);
    Agree();
    ASSERT_TRUE(Reach([&] { return IsPlaying() && IsIn(gameFlow, GameState::Lobby); }));
    ASSERT_TRUE(CanRevokeAccess(contexts));
    const std::int64_t id = PlayerId();

    // Three errors use up the tries of one request. The check after them waits for the third and
    // for the waiting popup to go, because only then has the game given up.
    server->troubles.Add({.path = "/user/revokePermissions", .count = 3, .status = 500});
    revoke();
    ASSERT_TRUE(Reach([&] { return Requests("/api/user/revokePermissions") == 3 && !IsOpen(GamePopup::Waiting); }));
    EXPECT_TRUE(CanRevokeAccess(contexts)) << "nothing has changed, and the player may try again";

    revoke();
    // After success a notice has to be closed before the game starts anew.
    Press(GamePopup::OneButtonPopup, ViewsLookup::OneButtonPopupViewName, ViewsLookup::OneButtonPopupView::CloseButton);
    ASSERT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::ExitGame); }));
    OpenProviders();
    ASSERT_TRUE(Reach([&] { return IsPlaying(); }));
    // The player stays the same; what is gone is the tie to Facebook, so there is nothing left to
    // revoke.
    EXPECT_EQ(PlayerId(), id);
    EXPECT_FALSE(CanRevokeAccess(contexts));
}

TEST_F(SignInTests, WhoeverDeletesTheirAccountIsAskedToSignInAnew) {
    Choose(ViewsLookup::SignInView::PlayAsGuest);
    Agree();
    ASSERT_TRUE(Reach([&] { return IsPlaying() && IsIn(gameFlow, GameState::Lobby); }));
    std::string page;
    // Copies the address into page, where the steps below need it, and stays true once it has been
    // seen.
    const auto isPageOpen = [&] {
        for (const InputEntity& entity : contexts.input().GetGroup(InputMatcher::ApplicationOpenUrl()).entities())
            page = entity.applicationOpenUrl().Url;
        return !page.empty();
    };
    Tap(ViewsLookup::SettingsPopupViewName, ViewsLookup::SettingsPopupView::DeleteButton);
    Press(GamePopup::TwoButtonsPopup, ViewsLookup::TwoButtonsPopupViewName,
          ViewsLookup::TwoButtonsPopupView::LeftButton);
    // The second question must be open before the page is checked; otherwise the check could pass
    // just because the first answer hasn't been handled yet.
    ASSERT_TRUE(Reach([&] { return IsShowingNow(contexts.popup(), GamePopup::TwoButtonsPopup); }));
    EXPECT_FALSE(isPageOpen()) << "it is asked twice";
    Tap(ViewsLookup::TwoButtonsPopupViewName, ViewsLookup::TwoButtonsPopupView::LeftButton);
    ASSERT_TRUE(Reach(isPageOpen));
    // What follows the "?" says whose account it is, and is passed on to the delete request below.
    ASSERT_THAT(page, testing::HasSubstr("/pages/delete-account.html?"));

    // What the page does when its button is pressed.
    const engine::HttpCall call({.url = server->http.url() + "/api/account/delete" + page.substr(page.find('?')),
                                 .method = "POST",
                                 .body = "{}"},
                                [](const engine::HttpAnswer& answer) { EXPECT_EQ(answer.status, 200); });
    // The game isn't told directly: it finds out that its session no longer holds.
    ASSERT_TRUE(Reach([&] { return IsOpen(PlatformPopup::SessionExpired); }));
}

}  // namespace game
