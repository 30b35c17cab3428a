/*
 * Prepares the login services when the bootstrap data is there, and puts the steps of a login in
 * order. The allowed types go from the bootstrap service to the LoginService, and the start then
 * moves on to ThirdPartyReady. Later each provider's answer, success or failure, removes the
 * request that it belongs to. When the config arrives, the player's id, coins, login type and
 * level are handed to the attribution service.
 */
#include "app/Features.h"
#include "contexts/AppStart.h"
#include "contexts/PlayerData.h"
#include "contexts/Plugins.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/Profiles.h"
#include "platform/login/InitiateServerAuthSystem.h"
#include "platform/login/LoginService.h"
#include "platform/mobile/IAttributionService.h"
#include "platform/plugins/IdentityServices.h"
#include "start/BootstrapService.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

// Guests have nothing to initialize. The start state changes after the Initialize calls have been
// made, which doesn't mean that the services have finished; SignInView waits for the Facebook and
// Apple components by itself.
static void InitializeProviders(Contexts& contexts) {
    PluginsContext& plugins = contexts.plugins();
    const std::vector<LoginType>& providers = plugins.bootstrapService()->LoginProviders;
    const auto isAllowed = [&](LoginType type) { return std::ranges::count(providers, type) > 0; };
    plugins.loginService()->SetAllowedLoginTypes(providers);
    if (isAllowed(LoginType::Facebook)) plugins.facebookService()->Initialize();
    if (isAllowed(LoginType::GoogleGameServices)) plugins.googleGameService()->Initialize();
    if (isAllowed(LoginType::AppleSignIn)) plugins.appleService()->Initialize();
    contexts.appStart().ReplaceCurrentState(StartState::ThirdPartyReady);
}

/// Guests have no other.
static LoginType MainLoginType(PluginsContext& plugins) {
    // A guest login usually stands beside that of a service, so it is passed over. With two
    // services the first in the group counts: {Guest, Facebook} gives Facebook.
    for (const PluginsEntity& login : plugins.GetGroup(PluginsMatcher::LoggedInSocialProfile()).entities())
        if (login.loggedInSocialProfile().Type != LoginType::Guest) return login.loggedInSocialProfile().Type;
    return LoginType::Guest;
}

/// Where nobody counts for advertisers, there is no such service.
static void IntroducePlayer(Contexts& contexts) {
    IAttributionService* service = contexts.plugins().attributionService();
    // Without a profile there is no id or level to read, so nothing is sent.
    if (!service || !IsPlayerProfileExist(contexts.playerData())) return;
    const PlayerDataEntity& player = PlayerProfile(contexts.playerData());
    service->SetSessionParameter("player_id", std::to_string(player.id().Value));
    service->SetSessionParameter("bankroll", std::to_string(Coins(contexts.playerData())));
    service->SetSessionParameter("login_type", ToText(MainLoginType(contexts.plugins())));
    service->SetSessionParameter("level", std::to_string(player.level().Value));
}

static void ThirdPartyFeature(ecs::Feature& services, Contexts& contexts) {
    // The handlers hold contexts by reference, so it has to outlive this feature.
    services.On("InitializeThirdPartySystem", contexts.plugins(), {PluginsMatcher::BootstrapInitialized()}, [&] {
        Log().Debug("Execute");
        InitializeProviders(contexts);
    });
    OnConfig(services, "InitializeAttributionSystem", contexts,
             [&](const ConfigSignature&) { IntroducePlayer(contexts); });
}

// Stops at the first match, which is enough for one InitiateLogin call because it removes
// duplicate types. If no request has this type, nothing happens.
static void DestroyRequest(PluginsContext& plugins, LoginType type) {
    for (PluginsEntity& entity : plugins.GetGroup(PluginsMatcher::RequestProfileLogin()).entities())
        if (entity.requestProfileLogin().Type == type) return entity.Destroy();
}

/// Whoever has answered, with success or not, isn't waited for any longer.
static void CleanupProfileRequestFeature(ecs::Feature& cleanup, Contexts& contexts) {
    PluginsContext& plugins = contexts.plugins();

    cleanup.On("CleanupProfileRequestSystem", plugins,
               {PluginsMatcher::LoggedInSocialProfile(), PluginsMatcher::LoggedInSocialProfileFailed()},
               [&](const PluginsEntity& entity) {
                   // An entity matches with either component, so the failed one may be read only
                   // when the successful one is absent.
                   DestroyRequest(plugins, entity.hasLoggedInSocialProfile()
                                               ? entity.loggedInSocialProfile().Type
                                               : entity.loggedInSocialProfileFailed().Type);
               });
}

FeatureRules ProviderAnswersFeature, ProviderRequestsFeature, AuthResponseFeature;

/// From the login requests of the LoginService to a session at the server. The order of its members decides what is
/// settled within one frame.
void LoginServiceFeature(ecs::Feature& features, Contexts& contexts) {
    // The cleanup follows the answers and precedes the server's sign-in, so that
    // InitiateServerAuthSystem finds answered requests already gone.
    AddFeatures(features, contexts, {ThirdPartyFeature, ProviderAnswersFeature, CleanupProfileRequestFeature});
    features.Add<InitiateServerAuthSystem>(contexts);
    AddFeatures(features, contexts, {ProviderRequestsFeature, AuthResponseFeature});
}

}  // namespace game
