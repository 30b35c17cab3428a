#include "platform/login/SignInView.h"

#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "engine/scene/Fields.h"
#include "gameflow/GameStates.h"

namespace game {

const engine::ComponentClass SignInView::type =
    engine::Describe<SignInView>("SignInView",
                                 {{"container", &SignInView::_container},
                                  {"facebook", &SignInView::_facebookSignInButton},
                                  {"apple", &SignInView::_appleSignInButton}},
                                 {}, &ReactiveViewBase::type);

void SignInView::ViewEnable() {
    const auto check = [this](const auto&) { CheckVisibility(); };
    SubscribeEntitiesWithComponents(GameFlowMatcher::ShowSignIn(), check, ObserveFlags::DisposeOnDisable);
    SubscribeEntitiesWithComponents(GameFlowMatcher::GameState(), check, ObserveFlags::DisposeOnDisable);
    SubscribeEntitiesWithComponents(PluginsMatcher::FacebookInitialized(), check, ObserveFlags::DisposeOnDisable);
    SubscribeEntitiesWithComponents(PluginsMatcher::AppleInitialized(), check, ObserveFlags::DisposeOnDisable);
}

void SignInView::CheckVisibility() {
    GameFlowContext& gameFlow = C().gameFlow();
    _container->SetActive(IsIn(gameFlow, GameState::SignIn) && gameFlow.isShowSignIn());
    _facebookSignInButton->SetActive(C().plugins().isFacebookInitialized());
    _appleSignInButton->SetActive(C().plugins().isAppleInitialized());
}

}  // namespace game
