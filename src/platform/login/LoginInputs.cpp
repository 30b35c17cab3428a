/*
 * Turns taps on the sign-in page, in the account list and in the Facebook popup into calls on
 * LoginService. Sign-in taps go through LogIn, which drops them while a login is under way and
 * asks for consent before the first one starts. The other two views act without these checks.
 */
#include "platform/login/LoginInputs.h"

#include "app/BuildSettings.h"
#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "platform/login/LoginService.h"
#include "platform/login/SignInFeature.h"
#include "platform/plugins/GdprService.h"
#include "platform/plugins/IdentityServices.h"
#include "popups/PopupRequests.h"

namespace game {

HandleSignInViewInputSystem::HandleSignInViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::SignInViewName), _contexts(contexts) {
    OnClick(ViewsLookup::SignInView::PlayAsGuest, [this] { LogIn(WithGoogle({LoginType::Guest})); });
    OnClick(ViewsLookup::SignInView::LogInFacebook, [this] {
        LogIn(WithGoogle({LoginType::Guest, LoginType::Facebook}));
    });
    OnClick(ViewsLookup::SignInView::SignInWithApple, [this] {
        // Apple's login goes without Google's service and is forced, which makes AppleLoginSystem
        // call SignInWithApple instead of AttemptQuickLogin.
        LogIn({LoginType::Guest, LoginType::AppleSignIn}, true);
    });
}

std::vector<LoginType> HandleSignInViewInputSystem::WithGoogle(std::vector<LoginType> types) const {
    // On Android {Guest} becomes {Guest, GoogleGameServices} if auto login is allowed; elsewhere
    // it stays {Guest}, and Google's service isn't touched at all.
    if (BuildSettings::CurrentPlatform() == BuildPlatform::Android &&
        _contexts.plugins().googleGameService()->isAllowedToAutoLogin())
        types.push_back(LoginType::GoogleGameServices);
    return types;
}

void HandleSignInViewInputSystem::LogIn(const std::vector<LoginType>& types, bool force) {
    if (IsLoginUnderWay(_contexts)) return;
    // The tap comes again when the player has agreed.
    if (!_contexts.plugins().gdprService()->isAccepted()) return OpenConsentPopup(_contexts);
    // Set only once consent is there, so a tap that merely opened the consent popup doesn't count
    // as an interaction.
    _contexts.gameFlow().isAlreadyInteractWithSignInScreen(true);
    _contexts.plugins().loginService()->InitiateLogin(types, force);
}

HandleProfileViewInputSystem::HandleProfileViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::ProfileViewName) {
    OnClick(ViewsLookup::ProfileView::PlayCurrent, [&contexts](const InputEventComponent& event) {
        // The id of the tapped view is what tells the accounts in the list apart.
        contexts.plugins().loginService()->ChooseAccount(event.ViewId);
        ClosePopup(contexts.popup(), PopupAlias::SelectAccountPopup);
    });
}

HandleFbConnectionPopupViewInputSystem::HandleFbConnectionPopupViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::FbConnectionPopupViewName) {
    OnClick(ViewsLookup::FbConnectionPopupView::CloseButton, [this, &contexts] {
        ClosePopup(contexts.popup(), PopupAlias::FbConnection, *this, true);
        contexts.gameFlow().isShowFbConnectionPopup(false);
    });
    OnClick(ViewsLookup::FbConnectionPopupView::ConnectButton, [&contexts] {
        LoginService& logins = *contexts.plugins().loginService();
        // A player who already has a Facebook profile isn't sent through the login again.
        if (!logins.HasProfile(LoginType::Facebook)) logins.InitiateLogin({LoginType::Facebook}, true);
    });
}

}  // namespace game
