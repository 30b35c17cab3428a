#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Plugins.h"
#include "gameflow/GameStates.h"
#include "platform/login/LoginService.h"
#include "util/Logger.h"

namespace game {

static void OnSuccess(const std::vector<LoginType>& profiles, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    gameFlow.isShowSignIn(false);
    contexts.plugins().ReplaceCurrentProfiles(profiles);
    contexts.plugins().loginService()->activeProfiles(profiles);
    if (IsInLobbyExtended(gameFlow)) return gameFlow.ReplaceGameState(GameState::ExitGame);
    if (IsIn(gameFlow, GameState::ExitGame)) return;
    gameFlow.ReplaceGameState(GameState::CustomPreloader);
    ReplacePreloadedPercent(gameFlow, Graduate::LoggedIn);
    contexts.gameInfo().isInitialized(true);
}

static void OnFailure(GameFlowContext& gameFlow) {
    if (IsInLobbyExtended(gameFlow)) return;
    Log().Debug("Showing sign in screen");
    gameFlow.isShowSignIn(true);
    gameFlow.ReplaceGameState(GameState::SignIn);
}

/// Where a login leads: to the preloader, or from the lobby to a new start. After a failure the player chooses again;
/// one who is in the lobby stays there.
void LoginResultFeature(ecs::Feature& login, Contexts& contexts) {
    PluginsContext& plugins = contexts.plugins();

    login.On("ProcessAuthorizeResultSystem", plugins, {PluginsMatcher::AuthorizeResult()}, [&] {
        const AuthorizeResultComponent result = plugins.authorizeResult();
        result.Success ? OnSuccess(result.Profiles, contexts) : OnFailure(contexts.gameFlow());
    });
    // The choice goes when nobody is waited for any longer.
    login.On("HideSignInScreenOnRequestProfileLoginSystem", plugins, {Removed(PluginsMatcher::RequestProfileLogin())},
             [&] {
                 if (plugins.GetGroup(PluginsMatcher::RequestProfileLogin()).count() == 0)
                     contexts.gameFlow().isShowSignIn(false);
             });
}

}  // namespace game
