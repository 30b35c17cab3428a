/*
 * Shows the sign-in screen while the game is in the SignIn state and the screen is wanted, and
 * turns its buttons into login requests. Changes in the watched components lead to
 * CheckVisibility, which sets the container and both service buttons anew. Clicks go through
 * LogIn, which checks for a running login and for consent before it calls the LoginService.
 */
#include "app/BuildSettings.h"
#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "engine/scene/Fields.h"
#include "platform/login/LoginService.h"
#include "platform/login/SignInFeature.h"
#include "platform/plugins/GdprService.h"
#include "platform/plugins/IdentityServices.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/SignInView.h"

namespace game {
namespace {

/// Google's service is asked too, as long as nobody has declined it.
std::vector<LoginType> WithGoogle(PluginsContext& plugins, std::vector<LoginType> types) {
    // Elsewhere the list stays as it is. On Android, {Guest} becomes {Guest, GoogleGameServices}.
    if (BuildSettings::CurrentPlatform() == BuildPlatform::Android &&
        plugins.googleGameService()->isAllowedToAutoLogin())
        types.push_back(LoginType::GoogleGameServices);
    return types;
}

void LogIn(Contexts& contexts, const std::vector<LoginType>& types, bool force = false) {
    if (IsLoginUnderWay(contexts)) return;
    // The tap comes again when the player has agreed.
    if (!contexts.plugins().gdprService()->isAccepted()) return OpenConsentPopup(contexts);
    // Set only after consent, because a tap is held for later only while no login is under way. It
    // precedes the requests, so that further taps are ignored from here on.
    contexts.gameFlow().isAlreadyInteractWithSignInScreen(true);
    contexts.plugins().loginService()->InitiateLogin(types, force);
}

/// Where the player chooses what to sign in with. Only what can be had here is offered.
class SignInView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, GameStateComponent> State{*this, &SignInView::CheckVisibility};
    // Removal has to be watched too, or the screen would stay open when it is no longer wanted.
    DataGroup<GameFlowEntity, ShowSignInComponent> IsWanted{*this, &SignInView::CheckVisibility, AddedOrRemoved};
    DataGroup<PluginsEntity, FacebookInitializedComponent> Facebook{*this, &SignInView::CheckVisibility};
    DataGroup<PluginsEntity, applecomponents::AppleInitializedComponent> Apple{*this, &SignInView::CheckVisibility};

private:
    void CheckVisibility() {
        // State is tested before it is read, as there may be no game state yet.
        _container->SetActive(State && State->State == GameState::SignIn && IsWanted);
        _facebookSignInButton->SetActive(static_cast<bool>(Facebook));
        _appleSignInButton->SetActive(static_cast<bool>(Apple));
    }

    engine::Ref<engine::SceneObject> _container, _facebookSignInButton, _appleSignInButton;
};

const engine::ComponentClass SignInView::type =
    engine::Describe<SignInView>("SignInView",
                                 {{"container", &SignInView::_container},
                                  {"facebook", &SignInView::_facebookSignInButton},
                                  {"apple", &SignInView::_appleSignInButton}},
                                 {}, &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::SignInViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::SignInView;
    PluginsContext& plugins = contexts.plugins();
    // Each button asks for the guest login too, so the device's own account takes part beside that
    // of a service.
    on.OnClick(PlayAsGuest, [&] { LogIn(contexts, WithGoogle(plugins, {LoginType::Guest})); });
    on.OnClick(LogInFacebook, [&] { LogIn(contexts, WithGoogle(plugins, {LoginType::Guest, LoginType::Facebook})); });
    // Force makes the provider ask the player even where it could do without. Google isn't added
    // here.
    on.OnClick(SignInWithApple, [&] { LogIn(contexts, {LoginType::Guest, LoginType::AppleSignIn}, true); });
});

}  // namespace
}  // namespace game
