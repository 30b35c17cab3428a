#include "app/Features.h"
#include "app/start/BootstrapService.h"
#include "contexts/AppStart.h"
#include "contexts/Contexts.h"
#include "contexts/Plugins.h"
#include "platform/login/LoginServiceFeature.h"
#include "platform/login/RemoveSignInScreenInteractionSystem.h"
#include "util/Logger.h"

namespace game {

FeatureRules GdprFeature, LoginResultFeature;

/// From the first frame to the moment when the player is signed in.
void AppStartFeature(ecs::Feature& start, Contexts& contexts) {
    AppStartContext& appStart = contexts.appStart();

    start.AtStart("AppStartInitializeSystem", [&] {
        Log().Debug("Initialized");
        appStart.ReplaceCurrentState(StartState::Bootstrapping);
    });
    start.On("InitializeBootstrapServiceSystem", appStart, {AppStartMatcher::CurrentState()}, [&] {
        if (appStart.currentState().Value == StartState::Bootstrapping)
            contexts.plugins().bootstrapService()->Initialize();
    });
    start.Add(GdprFeature, contexts);
    start.Add<LoginServiceFeature>(contexts);
    start.Add(LoginResultFeature, contexts);
    start.Add<RemoveSignInScreenInteractionSystem>(contexts);
}

}  // namespace game
