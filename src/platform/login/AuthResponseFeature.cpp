/*
 * A login's outcome reaches the game through AuthResponse in the plugins context, and the rules
 * here react each time it is set. A success becomes the session id, the list of active profiles
 * and the stored account id; a failure becomes an authorize result marked false. OnSuccess and
 * OnFailure listen to the same component and let through only their own half. The lobby decides
 * what happens to the copy in the preferences: a login made there is written for the next start,
 * one made elsewhere deletes it.
 */
#include "app/EngineServices.h"
#include "backend/records/Json.h"
#include "backend/records/Login.h"
#include "backend/requests/RequestDefaults.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"
#include "platform/login/LoginService.h"
#include "util/Logger.h"
#include "util/PlayerPrefsEnum.h"

namespace game {

/// Rules for the server's answer to a login.
static void OnSuccess(ecs::Feature& feature, std::string name, Contexts& contexts,
                      std::function<void(const Login&)> handler) {
    feature.On(std::move(name), contexts.plugins(), {PluginsMatcher::AuthResponse()},
               [handler = std::move(handler)](const PluginsEntity& entity) {
                   // A failed answer carries a null login, so it may be dereferenced only behind
                   // IsSuccessful. The copied pointer keeps the record alive while the handler
                   // runs, even if AuthResponse is replaced meanwhile.
                   const std::shared_ptr<Login> login = entity.authResponse().Value;
                   if (entity.authResponse().IsSuccessful) handler(*login);
               });
}
static void OnFailure(ecs::Feature& feature, std::string name, Contexts& contexts,
                      std::function<void(const std::string& message)> handler) {
    feature.On(std::move(name), contexts.plugins(), {PluginsMatcher::AuthResponse()},
               [handler = std::move(handler)](const PluginsEntity& entity) {
                   const std::string message = entity.authResponse().Message;
                   if (!entity.authResponse().IsSuccessful) handler(message);
               });
}

static void EnterSession(PluginsContext& plugins, const Login& login) {
    SessionGuid(login.Guid);
    // Left in place, the chosen account would go as SelectedProfile into the next login with
    // profiles.
    if (plugins.hasSelectedProfile()) plugins.RemoveSelectedProfile();
    std::vector<LoginType> profiles = login.ActiveProfiles;
    // Guest belongs to every session: {Facebook} becomes {Facebook, Guest}, while a list that
    // already has Guest stays as it is.
    if (!std::ranges::count(profiles, LoginType::Guest)) profiles.push_back(LoginType::Guest);
    plugins.ReplaceAuthorizeResult(profiles, true);
    plugins.loginService()->KeepProfiles(profiles);
}

static void TellFailure(PluginsContext& plugins) {
    std::vector<LoginType> profiles;
    // A failed answer has no login to read profiles from, so these are the ones the providers have
    // confirmed.
    for (const PluginsEntity& login : plugins.GetGroup(PluginsMatcher::LoggedInSocialProfile()).entities())
        profiles.push_back(login.loggedInSocialProfile().Type);
    plugins.ReplaceAuthorizeResult(std::move(profiles), false);
}

/// Whoever adds an account while playing starts over with it; that start needs no second login.
static void KeepForRestart(IPlayerPrefsService& preferences, const Login& login) {
    // The whole record is kept as JSON, which StoredLogin in InitiateServerAuthSystem reads back.
    preferences.SetString(PlayerPrefsEnum::AuthResponse, WriteJson(login));
    preferences.Save();
}

/// Acts on the server's answer to a login.
void AuthResponseFeature(ecs::Feature& answer, Contexts& contexts) {
    PluginsContext& plugins = contexts.plugins();
    GameFlowContext& gameFlow = contexts.gameFlow();
    // Looked up at each use, so the service needn't be there when the rules are registered.
    const auto preferences = [&]() -> IPlayerPrefsService& { return *contexts.dI().playerPrefs(); };

    OnSuccess(answer, "ProcessAuthResponseSystem", contexts, [&](const Login& login) { EnterSession(plugins, login); });
    OnSuccess(answer, "StoreChosenAccountIdOnAuthSuccessSystem", contexts, [preferences](const Login& login) {
        Log().Warning("Store ChosenAccount: {0}", login.UserId);
        preferences().SetString(PlayerPrefsEnum::ChosenAccount, std::to_string(login.UserId));
    });
    OnSuccess(answer, "StoreAuthResponseSystem", contexts, [&gameFlow, preferences](const Login& login) {
        if (IsInLobbyExtended(gameFlow)) KeepForRestart(preferences(), login);
    });
    // The counterpart of the rule above: one of the two acts on each success. A kept login that is
    // used at the sign-in page is deleted here, so it serves a single start.
    OnSuccess(answer, "RemoveStoredAuthResponseSystem", contexts, [&gameFlow, preferences](const Login&) {
        if (!IsInLobbyExtended(gameFlow)) preferences().DeleteKey(PlayerPrefsEnum::AuthResponse);
    });
    OnFailure(answer, "ProcessFailAuthResponseSystem", contexts, [&](const std::string& message) {
        Log().Warning("Login to api server failed: {0}", message);
        TellFailure(plugins);
    });
    // It was for one start only.
    answer.On("ResetPreferredLoginSystem", plugins, {PluginsMatcher::AuthResponse()}, [&] {
        // This rule doesn't look at IsSuccessful, so a failed login ends the preference too. In
        // the lobby and in ExitGame it is kept.
        if (!IsInLobbyExtended(gameFlow) && IsNotIn(gameFlow, GameState::ExitGame))
            plugins.loginService()->preferredLoginType({});
    });
}

}  // namespace game
