#include "platform/login/AuthResponseFeature.h"

#include "app/EngineServices.h"
#include "backend/records/Json.h"
#include "backend/records/Login.h"
#include "backend/requests/RequestDefaults.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "gameflow/GameStates.h"
#include "platform/login/LoginService.h"
#include "util/Logger.h"
#include "util/PlayerPrefsEnum.h"

namespace game {
namespace {

class AuthResponseSystem : public ecs::ReactiveSystem<PluginsEntity> {
public:
    explicit AuthResponseSystem(Contexts& contexts)
        : ReactiveSystem(contexts.plugins(), {PluginsMatcher::AuthResponse()}), _contexts(contexts) {}

protected:
    IPlayerPrefsService& preferences() { return *_contexts.dI().playerPrefs(); }
    /// The player has added an account while playing.
    bool IsPlaying() { return IsInLobbyExtended(_contexts.gameFlow()); }

    Contexts& _contexts;

private:
    virtual void OnSuccess(const Login&) {}
    virtual void OnFailure(const std::string& /*message*/) {}

    bool Filter(PluginsEntity& entity) final { return entity.hasAuthResponse(); }

    void Execute(const Entities& entities) final {
        const AuthResponseComponent answer = entities[0].authResponse();
        if (answer.IsSuccessful)
            OnSuccess(*answer.Value);
        else
            OnFailure(answer.Message);
    }
};

class ProcessAuthResponseSystem final : public AuthResponseSystem {
public:
    using AuthResponseSystem::AuthResponseSystem;

private:
    void OnSuccess(const Login& login) override {
        SessionGuid(login.Guid);
        PluginsContext& plugins = _contexts.plugins();
        if (plugins.hasSelectedProfile()) plugins.RemoveSelectedProfile();
        std::vector<LoginType> profiles = login.ActiveProfiles;
        if (!std::ranges::count(profiles, LoginType::Guest)) profiles.push_back(LoginType::Guest);
        plugins.ReplaceAuthorizeResult(profiles, true);
        plugins.loginService()->KeepProfiles(profiles);
    }
};

class StoreChosenAccountIdOnAuthSuccessSystem final : public AuthResponseSystem {
public:
    using AuthResponseSystem::AuthResponseSystem;

private:
    void OnSuccess(const Login& login) override {
        static const Logger logger(typeid(StoreChosenAccountIdOnAuthSuccessSystem));
        logger.Warning("Store ChosenAccount: {0}", login.UserId);
        preferences().SetString(PlayerPrefsEnum::ChosenAccount, std::to_string(login.UserId));
    }
};

/// The game starts over with the new account; that start needs no second login.
class StoreAuthResponseSystem final : public AuthResponseSystem {
public:
    using AuthResponseSystem::AuthResponseSystem;

private:
    void OnSuccess(const Login& login) override {
        if (!IsPlaying()) return;
        preferences().SetString(PlayerPrefsEnum::AuthResponse, WriteJson(login));
        preferences().Save();
    }
};

class RemoveStoredAuthResponseSystem final : public AuthResponseSystem {
public:
    using AuthResponseSystem::AuthResponseSystem;

private:
    void OnSuccess(const Login&) override {
        if (!IsPlaying()) preferences().DeleteKey(PlayerPrefsEnum::AuthResponse);
    }
};

class ProcessFailAuthResponseSystem final : public AuthResponseSystem {
public:
    using AuthResponseSystem::AuthResponseSystem;

private:
    void OnFailure(const std::string& message) override {
        static const Logger logger(typeid(ProcessFailAuthResponseSystem));
        logger.Warning("Login to api server failed: {0}", message);
        std::vector<LoginType> profiles;
        for (const PluginsEntity& login :
             _contexts.plugins().GetGroup(PluginsMatcher::LoggedInSocialProfile()).entities())
            profiles.push_back(login.loggedInSocialProfile().Type);
        _contexts.plugins().ReplaceAuthorizeResult(std::move(profiles), false);
    }
};

/// It was for one start only.
class ResetPreferredLoginSystem final : public AuthResponseSystem {
public:
    using AuthResponseSystem::AuthResponseSystem;

private:
    void OnSuccess(const Login&) override { Reset(); }
    void OnFailure(const std::string&) override { Reset(); }

    void Reset() {
        if (!IsPlaying() && IsNotIn(_contexts.gameFlow(), GameState::ExitGame))
            _contexts.plugins().loginService()->preferredLoginType({});
    }
};

}  // namespace

AuthResponseFeature::AuthResponseFeature(Contexts& contexts) {
    Add<ProcessAuthResponseSystem>(contexts);
    Add<StoreChosenAccountIdOnAuthSuccessSystem>(contexts);
    Add<StoreAuthResponseSystem>(contexts);
    Add<RemoveStoredAuthResponseSystem>(contexts);
    Add<ProcessFailAuthResponseSystem>(contexts);
    Add<ResetPreferredLoginSystem>(contexts);
}

}  // namespace game
