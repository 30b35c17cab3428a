#include "platform/login/LoginServiceFeature.h"

#include "app/start/BootstrapService.h"
#include "contexts/AppStart.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Plugins.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/Profiles.h"
#include "platform/login/AuthResponseFeature.h"
#include "platform/login/InitiateServerAuthSystem.h"
#include "platform/login/LoginProviders.h"
#include "platform/login/LoginService.h"
#include "platform/mobile/IAttributionService.h"
#include "platform/plugins/IdentityServices.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {
namespace {

class InitializeThirdPartySystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    explicit InitializeThirdPartySystem(Contexts& contexts)
        : ReactiveSystem(contexts.plugins(), {PluginsMatcher::BootstrapInitialized()}), _contexts(contexts) {}

private:
    bool Filter(PluginsEntity& entity) override { return entity.isBootstrapInitialized(); }

    void Execute(const Entities&) override {
        static const Logger logger(typeid(InitializeThirdPartySystem));
        logger.Debug("Execute");
        PluginsContext& plugins = _contexts.plugins();
        const std::vector<LoginType>& providers = plugins.bootstrapService()->LoginProviders;
        const auto isAllowed = [&](LoginType type) { return std::ranges::count(providers, type) > 0; };
        plugins.loginService()->SetAllowedLoginTypes(providers);
        if (isAllowed(LoginType::Facebook)) plugins.facebookService()->Initialize();
        if (isAllowed(LoginType::GoogleGameServices)) plugins.googleGameService()->Initialize();
        if (isAllowed(LoginType::AppleSignIn)) plugins.appleService()->Initialize();
        _contexts.appStart().ReplaceCurrentState(StartState::ThirdPartyReady);
    }

    Contexts& _contexts;
};

/// Where nobody counts for advertisers, there is no such service.
class InitializeAttributionSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature&) override {
        IAttributionService* service = _contexts.plugins().attributionService();
        if (!service || !IsPlayerProfileExist(_contexts.playerData())) return;
        const PlayerDataEntity& player = PlayerProfile(_contexts.playerData());
        service->SetSessionParameter("player_id", std::to_string(player.id().Value));
        service->SetSessionParameter("bankroll", std::to_string(Coins(_contexts.playerData())));
        service->SetSessionParameter("login_type", ToText(MainLoginType()));
        service->SetSessionParameter("level", std::to_string(player.level().Value));
    }

    /// Guests have no other.
    LoginType MainLoginType() const {
        const auto logins = _contexts.plugins().GetGroup(PluginsMatcher::LoggedInSocialProfile()).entities();
        for (const PluginsEntity& login : logins)
            if (login.loggedInSocialProfile().Type != LoginType::Guest) return login.loggedInSocialProfile().Type;
        return LoginType::Guest;
    }
};

/// Whoever has answered, with success or not, isn't waited for any longer.
class CleanupProfileRequestSystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    explicit CleanupProfileRequestSystem(Contexts& contexts)
        : ReactiveSystem(contexts.plugins(),
                         {PluginsMatcher::LoggedInSocialProfile(), PluginsMatcher::LoggedInSocialProfileFailed()}),
          _plugins(contexts.plugins()) {}

private:
    bool Filter(PluginsEntity& entity) override {
        return entity.hasLoggedInSocialProfile() || entity.hasLoggedInSocialProfileFailed();
    }

    void Execute(const Entities& entities) override {
        for (const PluginsEntity& entity : entities)
            DestroyRequest(entity.hasLoggedInSocialProfile() ? entity.loggedInSocialProfile().Type
                                                             : entity.loggedInSocialProfileFailed().Type);
    }

    void DestroyRequest(LoginType type) {
        for (PluginsEntity& entity : _plugins.GetGroup(PluginsMatcher::RequestProfileLogin()).entities())
            if (entity.requestProfileLogin().Type == type) return entity.Destroy();
    }

    PluginsContext& _plugins;
};

}  // namespace

LoginServiceFeature::LoginServiceFeature(Contexts& contexts) {
    Add<InitializeThirdPartySystem>(contexts);
    Add<InitializeAttributionSystem>(contexts);
    Add<ProviderAnswersFeature>(contexts);
    Add<CleanupProfileRequestSystem>(contexts);
    Add<InitiateServerAuthSystem>(contexts);
    Add<ProviderRequestsFeature>(contexts);
    Add<AuthResponseFeature>(contexts);
}

}  // namespace game
