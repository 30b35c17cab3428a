#include "platform/login/SignInView.h"

#include "app/BuildSettings.h"
#include "app/ViewsLookup.h"
#include "engine/scene/Fields.h"
#include "platform/login/LoginService.h"
#include "platform/login/SignInFeature.h"
#include "platform/plugins/GdprService.h"
#include "platform/plugins/IdentityServices.h"
#include "ui/input/HandleViewInputSystem.h"

namespace game {

const engine::ComponentClass SignInView::type =
    engine::Describe<SignInView>("SignInView",
                                 {{"container", &SignInView::_container},
                                  {"facebook", &SignInView::_facebookSignInButton},
                                  {"apple", &SignInView::_appleSignInButton}},
                                 {}, &ReactiveViewBase::type);

void SignInView::CheckVisibility() {
    _container->SetActive(State && State->State == GameState::SignIn && IsWanted);
    _facebookSignInButton->SetActive(static_cast<bool>(Facebook));
    _appleSignInButton->SetActive(static_cast<bool>(Apple));
}

/// Google's service is asked too, as long as nobody has declined it.
static std::vector<LoginType> WithGoogle(PluginsContext& plugins, std::vector<LoginType> types) {
    if (BuildSettings::CurrentPlatform() == BuildPlatform::Android &&
        plugins.googleGameService()->isAllowedToAutoLogin())
        types.push_back(LoginType::GoogleGameServices);
    return types;
}

static void LogIn(Contexts& contexts, const std::vector<LoginType>& types, bool force = false) {
    if (IsLoginUnderWay(contexts)) return;
    // The tap comes again when the player has agreed.
    if (!contexts.plugins().gdprService()->isAccepted()) return OpenConsentPopup(contexts);
    contexts.gameFlow().isAlreadyInteractWithSignInScreen(true);
    contexts.plugins().loginService()->InitiateLogin(types, force);
}

static const ViewInput input(ViewsLookup::SignInViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::SignInView;
    PluginsContext& plugins = contexts.plugins();
    on.OnClick(PlayAsGuest, [&] { LogIn(contexts, WithGoogle(plugins, {LoginType::Guest})); });
    on.OnClick(LogInFacebook, [&] { LogIn(contexts, WithGoogle(plugins, {LoginType::Guest, LoginType::Facebook})); });
    on.OnClick(SignInWithApple, [&] { LogIn(contexts, {LoginType::Guest, LoginType::AppleSignIn}, true); });
});

}  // namespace game
