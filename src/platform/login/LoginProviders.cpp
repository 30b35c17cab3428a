#include "platform/login/LoginProviders.h"

#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "engine/platform/Device.h"
#include "engine/scene/Stage.h"
#include "platform/plugins/IdentityServices.h"

namespace game {
namespace {

class RequestProfileSystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    RequestProfileSystem(Contexts& contexts, LoginType type, std::function<void(bool force)> logIn)
        : ReactiveSystem(contexts.plugins(), {PluginsMatcher::RequestProfileLogin()}),
          _plugins(contexts.plugins()),
          _type(type),
          _logIn(std::move(logIn)) {}

private:
    /// Enough for a player who looks for a password.
    static constexpr double SecondsToAnswer = 180;

    bool Filter(PluginsEntity& entity) override {
        return entity.hasRequestProfileLogin() && entity.requestProfileLogin().Type == _type;
    }

    void Execute(const Entities& entities) override {
        _patience = engine::Stage::current().After(SecondsToAnswer, [this] { FailIfOpen(); });
        _logIn(entities[0].requestProfileLogin().Force);
    }

    void FailIfOpen() {
        for (PluginsEntity& request : _plugins.GetGroup(PluginsMatcher::RequestProfileLogin()).entities())
            if (Filter(request)) _plugins.CreateEntity().AddLoggedInSocialProfileFailed(_type);
    }

    PluginsContext& _plugins;
    LoginType _type;
    std::function<void(bool force)> _logIn;
    engine::Subscription _patience;
};

class RegisterLoginSuccessSystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    RegisterLoginSuccessSystem(Contexts& contexts, LoginType type, const ecs::MatcherOf<PluginsEntity>& loggedIn)
        : ReactiveSystem(contexts.plugins(), {loggedIn}),
          _plugins(contexts.plugins()),
          _type(type),
          _loggedIn(loggedIn) {}

private:
    bool Filter(PluginsEntity& entity) override { return _loggedIn.Matches(entity); }
    void Execute(const Entities&) override { _plugins.CreateEntity().AddLoggedInSocialProfile(_type); }

    PluginsContext& _plugins;
    LoginType _type;
    const ecs::MatcherOf<PluginsEntity>& _loggedIn;
};

class RegisterLoginFailSystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    RegisterLoginFailSystem(Contexts& contexts, LoginType type, const ecs::MatcherOf<PluginsEntity>& failedToLogIn)
        : ReactiveSystem(contexts.plugins(), {failedToLogIn}), _plugins(contexts.plugins()), _type(type) {}

private:
    bool Filter(PluginsEntity&) override { return true; }
    void Execute(const Entities&) override { _plugins.CreateEntity().AddLoggedInSocialProfileFailed(_type); }

    PluginsContext& _plugins;
    LoginType _type;
};

/// Forgets what the provider has answered. A flag that is back means a new login, not a logout.
class RegisterLogoutSystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    RegisterLogoutSystem(Contexts& contexts, LoginType type, const ecs::MatcherOf<PluginsEntity>& loggedIn)
        : ReactiveSystem(contexts.plugins(), {Removed(loggedIn)}),
          _plugins(contexts.plugins()),
          _type(type),
          _loggedIn(contexts.plugins().GetGroup(loggedIn)) {}

private:
    bool Filter(PluginsEntity&) override { return _loggedIn.count() == 0; }

    void Execute(const Entities&) override {
        for (PluginsEntity& entity : _plugins.GetGroup(PluginsMatcher::LoggedInSocialProfile()).entities())
            if (entity.loggedInSocialProfile().Type == _type) entity.Destroy();
        for (PluginsEntity& entity : _plugins.GetGroup(PluginsMatcher::LoggedInSocialProfileFailed()).entities())
            if (entity.loggedInSocialProfileFailed().Type == _type) entity.Destroy();
    }

    PluginsContext& _plugins;
    LoginType _type;
    ecs::GroupOf<PluginsEntity> _loggedIn;
};

/// Three quick taps on the user id in the settings, for whoever looks into a login that fails.
class CopyTokenByMultipleClicksSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit CopyTokenByMultipleClicksSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::SettingsUserIDClicked()}), _plugins(contexts.plugins()) {}

private:
    static constexpr int ClicksNeeded = 3;
    static constexpr double SecondsBetweenClicks = .5;

    bool Filter(InputEntity&) override { return true; }

    void Execute(const Entities& entities) override {
        for (std::size_t i = 0; i < entities.size(); ++i) {
            _reset = engine::Stage::current().After(SecondsBetweenClicks, [this] { _clicks = 0; });
            if (++_clicks < ClicksNeeded) continue;
            _clicks = 0;
            if (const IAppleService* apple = _plugins.appleService()) engine::ClipboardText(apple->GetToken());
        }
    }

    PluginsContext& _plugins;
    int _clicks = 0;
    engine::Subscription _reset;
};

}  // namespace

ProviderRequestsFeature::ProviderRequestsFeature(Contexts& contexts) {
    PluginsContext& plugins = contexts.plugins();
    Add<RequestProfileSystem>(contexts, LoginType::Facebook, [&](bool) { plugins.facebookService()->LogIn(); });
    Add<RequestProfileSystem>(contexts, LoginType::Guest, [&](bool) {
        // Cleared first, so that it is news again.
        plugins.isMobileDeviceLoggedIn(false);
        plugins.isMobileDeviceLoggedIn(true);
    });
    Add<RequestProfileSystem>(contexts, LoginType::AppleSignIn, [&](bool force) {
        if (force)
            plugins.appleService()->SignInWithApple();
        else
            plugins.appleService()->AttemptQuickLogin();
    });
    Add<RequestProfileSystem>(contexts, LoginType::GoogleGameServices,
                              [&](bool) { plugins.googleGameService()->LogIn(); });
}

ProviderAnswersFeature::ProviderAnswersFeature(Contexts& contexts) {
    using Is = PluginsMatcher;
    Add<RegisterLoginSuccessSystem>(contexts, LoginType::Guest, Is::MobileDeviceLoggedIn());
    AddService(contexts, LoginType::AppleSignIn, Is::AppleLoggedIn(), Is::AppleFailedToLogIn());
#ifndef NDEBUG
    Add<CopyTokenByMultipleClicksSystem>(contexts);
#endif
    AddService(contexts, LoginType::Facebook, Is::FacebookLoggedIn(), Is::FacebookFailedToLogIn());
    AddService(contexts, LoginType::GoogleGameServices, Is::GoogleGameServicesLoggedIn(),
               Is::GoogleGameServicesFailedToLogIn());
}

void ProviderAnswersFeature::AddService(Contexts& contexts, LoginType type, const Flag& loggedIn,
                                        const Flag& failedToLogIn) {
    Add<RegisterLoginSuccessSystem>(contexts, type, loggedIn);
    Add<RegisterLoginFailSystem>(contexts, type, failedToLogIn);
    Add<RegisterLogoutSystem>(contexts, type, loggedIn);
}

}  // namespace game
