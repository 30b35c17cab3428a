/*
 * Turns a login's result into the next game state, and hides the sign-in screen when the last
 * login request is gone. Success stores the profiles before it looks at the state, so they are
 * kept on every path.
 */
#include "app/start/LoginResultSystems.h"

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "gameflow/GameStates.h"
#include "platform/login/LoginService.h"
#include "util/Logger.h"

namespace game {

ProcessAuthorizeResultSystem::ProcessAuthorizeResultSystem(Contexts& contexts)
    : ReactiveSystem(contexts.plugins(), {PluginsMatcher::AuthorizeResult()}), _contexts(contexts) {}

void ProcessAuthorizeResultSystem::Execute(const Entities& entities) {
    // A copy, so that the profiles stay valid while OnSuccess changes the plugins context. Only
    // the batch's first entity is read.
    const AuthorizeResultComponent result = entities[0].authorizeResult();
    result.Success ? OnSuccess(result.Profiles) : OnFailure();
}

void ProcessAuthorizeResultSystem::OnSuccess(const std::vector<LoginType>& profiles) {
    GameFlowContext& gameFlow = _contexts.gameFlow();
    gameFlow.isShowSignIn(false);
    _contexts.plugins().ReplaceCurrentProfiles(profiles);
    _contexts.plugins().loginService()->activeProfiles(profiles);
    if (IsInLobbyExtended(gameFlow)) return gameFlow.ReplaceGameState(GameState::ExitGame);
    // A new start is under way already, and going to the preloader would cut it short.
    if (IsIn(gameFlow, GameState::ExitGame)) return;
    gameFlow.ReplaceGameState(GameState::CustomPreloader);
    ReplacePreloadedPercent(gameFlow, Graduate::LoggedIn);
    _contexts.gameInfo().isInitialized(true);
}

void ProcessAuthorizeResultSystem::OnFailure() {
    GameFlowContext& gameFlow = _contexts.gameFlow();
    if (IsInLobbyExtended(gameFlow)) return;
    static const Logger logger(typeid(ProcessAuthorizeResultSystem));
    logger.Debug("Showing sign in screen");
    gameFlow.isShowSignIn(true);
    gameFlow.ReplaceGameState(GameState::SignIn);
}

HideSignInScreenOnRequestProfileLoginSystem::HideSignInScreenOnRequestProfileLoginSystem(Contexts& contexts)
    : ReactiveSystem(contexts.plugins(), {Removed(PluginsMatcher::RequestProfileLogin())}), _contexts(contexts) {}

void HideSignInScreenOnRequestProfileLoginSystem::Execute(const Entities&) {
    // Another request may remain: if one of two is removed, the count is 1 and the screen stays.
    if (_contexts.plugins().GetGroup(PluginsMatcher::RequestProfileLogin()).count() == 0)
        _contexts.gameFlow().isShowSignIn(false);
}

}  // namespace game
