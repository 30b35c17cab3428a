/*
 * Sets the start going through the appStart context: the first system writes the Bootstrapping
 * state, and the second reacts to it by initializing the bootstrap service. The feature also
 * brings together the consent, the login service, the login's result and the sign-in screen.
 */
#include "app/start/AppStartFeature.h"

#include "app/Features.h"
#include "app/start/BootstrapService.h"
#include "app/start/GdprFeature.h"
#include "app/start/LoginResultSystems.h"
#include "contexts/AppStart.h"
#include "contexts/Contexts.h"
#include "contexts/Plugins.h"
#include "util/Logger.h"

namespace game {
namespace {

class AppStartInitializeSystem final : public ecs::System, public ecs::InitializePhase {
public:
    explicit AppStartInitializeSystem(Contexts& contexts) : _appStart(contexts.appStart()) {}

    void Initialize() override {
        static const Logger logger(typeid(AppStartInitializeSystem));
        logger.Debug("Initialized");
        // The state is only written here. The service is started by the system that watches it, so
        // the two need not know each other.
        _appStart.ReplaceCurrentState(StartState::Bootstrapping);
    }

private:
    AppStartContext& _appStart;
};

class InitializeBootstrapServiceSystem final : public ecs::ReactiveSystem<AppStartEntity> {
public:
    explicit InitializeBootstrapServiceSystem(Contexts& contexts)
        : ReactiveSystem(contexts.appStart(), {AppStartMatcher::CurrentState()}), _plugins(contexts.plugins()) {}

private:
    // The component is checked before its value is read, as it may have been removed since the
    // change was noted.
    bool Filter(AppStartEntity& entity) override {
        return entity.hasCurrentState() && entity.currentState().Value == StartState::Bootstrapping;
    }

    // The service is fetched at this moment and not in the constructor, so it need not be there
    // when the feature is built.
    void Execute(const Entities&) override { _plugins.bootstrapService()->Initialize(); }

    PluginsContext& _plugins;
};

}  // namespace

FeatureRules LoginServiceFeature, SignInScreenFeature;

AppStartFeature::AppStartFeature(Contexts& contexts) {
    Add<AppStartInitializeSystem>(contexts);
    Add<InitializeBootstrapServiceSystem>(contexts);
    Add<GdprFeature>(contexts);
    Add(LoginServiceFeature, contexts);
    Add<ProcessAuthorizeResultSystem>(contexts);
    Add<HideSignInScreenOnRequestProfileLoginSystem>(contexts);
    Add(SignInScreenFeature, contexts);
}

}  // namespace game
