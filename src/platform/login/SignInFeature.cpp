/*
 * Decides on entering the SignIn state whether to log in at once, ask for consent or show the
 * sign-in screen. Stored preferences and active profiles pick the providers, and
 * LoginService::InitiateLogin makes the requests. A click that still needs consent is kept as an
 * input entity and put in again when the consent popup has closed. IsLoginUnderWay keeps a second
 * choice from starting meanwhile.
 */
#include "platform/login/SignInFeature.h"

#include "app/BuildSettings.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "gameflow/OnGameState.h"
#include "platform/login/LoginService.h"
#include "platform/plugins/GdprService.h"
#include "platform/plugins/IdentityServices.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "start/BootstrapService.h"
#include "util/Enum.h"
#include "util/Logger.h"
#include "views/SignInView.h"

namespace game {

bool IsLoginUnderWay(Contexts& contexts) {
    // The requests vanish as the providers answer, while the flag stays until the sign-in screen
    // is shown again. Together they also cover the wait after the last answer.
    return contexts.plugins().GetGroup(PluginsMatcher::RequestProfileLogin()).count() > 0 ||
           contexts.gameFlow().isAlreadyInteractWithSignInScreen();
}

void OpenConsentPopup(Contexts& contexts) {
    const bool isTermsOnly =
        contexts.plugins().gdprService()->GetFbPermissionsPopupType() == FbPermissionsPopupType::ToS;
    OpenPopup(contexts.popup(), isTermsOnly ? PlatformPopup::TermsAndServicePopup : PlatformPopup::ConsentPopup);
}

static void LetThePlayerChoose(Contexts& contexts) { contexts.gameFlow().isShowSignIn(true); }

static void SignIn(Contexts& contexts, bool isSilent) {
    LoginService& logins = *contexts.plugins().loginService();
    const std::optional<LoginType> preferred = logins.preferredLoginType();
    const std::vector<LoginType> active = logins.activeProfiles();
    Log().Warning("GET PreferredLoginType: {0}, ActiveProfiles: {1}", preferred ? ToText(*preferred) : "",
                  ToText(active));

    // Comes before the active profiles, so a guest preference wins even over {Guest, Facebook}. It
    // stays stored here, unlike the one for Facebook below.
    if (preferred == LoginType::Guest) return logins.InitiateLogin({LoginType::Guest});
    // One service among the active profiles is enough to repeat them all, a guest login included.
    if (std::ranges::any_of(active, [](LoginType type) { return type != LoginType::Guest; }))
        return logins.InitiateLogin(active);
    // Reached only when no service is among the active profiles. The preference is deleted after
    // use, so it counts for one attempt.
    if (preferred == LoginType::Facebook) {
        std::vector<LoginType> types{LoginType::Facebook, LoginType::Guest};
        if (BuildSettings::CurrentPlatform() == BuildPlatform::Android) types.push_back(LoginType::GoogleGameServices);
        logins.InitiateLogin(types);
        return logins.preferredLoginType({});
    }
    // Who has played here as a guest is let in again.
    if (!isSilent && active.empty()) return LetThePlayerChoose(contexts);
    std::vector<LoginType> types{LoginType::Guest};
    if (contexts.plugins().googleGameService()->isAllowedToAutoLogin()) types.push_back(LoginType::GoogleGameServices);
    logins.InitiateLogin(types);
}

static void BeginSignIn(Contexts& contexts) {
    // The screen is already open, so the choice is the player's and nothing may be started behind
    // it.
    if (contexts.gameFlow().isShowSignIn()) return;
    ReplacePreloadedPercent(contexts.gameFlow(), Graduate::SignIn);
    const bool isSilent = contexts.plugins().bootstrapService()->SilentLoginEnabled;
    if (!contexts.plugins().gdprService()->isDue())
        SignIn(contexts, isSilent);
    else if (isSilent)
        OpenConsentPopup(contexts);
    else
        LetThePlayerChoose(contexts);
}

static bool IsSignInClick(const InputEntity& entity) {
    return entity.inputEvent().ViewAlias == ViewsLookup::SignInViewName &&
           entity.inputEvent().EventType == InputEventType::PointerClick;
}

/// Lets the held choice happen once more. Without consent the player comes back to it.
static void ReleaseChoice(Contexts& contexts) {
    // Closing the popup doesn't tell whether the player agreed, so the service is asked.
    const bool isDue = contexts.plugins().gdprService()->isDue();
    if (isDue && IsIn(contexts.gameFlow(), GameState::SignIn)) LetThePlayerChoose(contexts);
    for (InputEntity& entity : contexts.input().GetGroup(InputMatcher::InputEvent()).entities()) {
        if (!IsSignInClick(entity)) continue;
        // A copy, because Put writes the same component that it would otherwise be read from.
        const InputEventComponent click = entity.inputEvent();
        // Putting the component in again lets the input systems see the click once more, this time
        // with consent. The hold ends either way, so a refused click isn't repeated.
        if (!isDue) entity.Put(click);
        return entity.isDontDestroy(false);
    }
}

/// Whenever the game comes to sign in: decides with what, or leaves it to the player.
void SignInFeature(ecs::Feature& signIn, Contexts& contexts) {
    PluginsContext& plugins = contexts.plugins();

    OnGameState(signIn, "SignInSystem", contexts, GameState::SignIn, [&] { BeginSignIn(contexts); });
    // The decision waited for the player's consent.
    signIn.On("AcceptGdprInSilentLoginSystem", plugins, {PluginsMatcher::GdprAccepted()}, [&] {
        // Setting the same state again makes SignInSystem run once more, now past the consent
        // check.
        if (IsIn(contexts.gameFlow(), GameState::SignIn) && plugins.bootstrapService()->SilentLoginEnabled)
            contexts.gameFlow().ReplaceGameState(GameState::SignIn);
    });
    // A choice that needs the player's consent first isn't forgotten.
    signIn.On("HoldPlayerChoiceSignInScreenSystem", contexts.input(), {InputMatcher::InputEvent()},
              [&](InputEntity& entity) {
                  // Has to agree with LogIn in SignInView.cpp: a click ignored there because a
                  // login is under way mustn't be kept here.
                  if (IsSignInClick(entity) && plugins.gdprService()->isDue() && !IsLoginUnderWay(contexts))
                      entity.isDontDestroy(true);
              });
    signIn.On("HandleAcceptOfTermsPopupSystem", contexts.popup(), {PopupMatcher::PopupRequest()},
              [&](const PopupEntity& popup) {
                  const auto [alias, isShown] = popup.popupRequest();
                  // Reacts to the closing of either popup, since OpenConsentPopup may have opened
                  // one or the other.
                  if (!isShown && AreEquals(alias, {PlatformPopup::ConsentPopup, PlatformPopup::TermsAndServicePopup}))
                      ReleaseChoice(contexts);
              });
}

/// The buttons of the sign-in screen work again whenever it appears.
void SignInScreenFeature(ecs::Feature& screen, Contexts& contexts) {
    // Without this the flag would outlast a failed login, and IsLoginUnderWay would make LogIn
    // ignore further taps.
    screen.On("RemoveSignInScreenInteractionSystem", contexts.gameFlow(), {GameFlowMatcher::ShowSignIn()},
              [&] { contexts.gameFlow().isAlreadyInteractWithSignInScreen(false); });
}

}  // namespace game
