/*
 * Puts a starting game into the Bootstrapping state and, in reaction to that state, sets off the
 * bootstrap service; consent, login and the sign-in screen are left to the four features added
 * after these two systems.
 */
#include "app/Features.h"
#include "contexts/AppStart.h"
#include "contexts/Contexts.h"
#include "contexts/Plugins.h"
#include "start/BootstrapService.h"
#include "util/Logger.h"

namespace game {

FeatureRules GdprFeature, LoginServiceFeature, LoginResultFeature, SignInScreenFeature;

/// From the first frame to the moment when the player is signed in.
void AppStartFeature(ecs::Feature& start, Contexts& contexts) {
    AppStartContext& appStart = contexts.appStart();

    start.AtStart("AppStartInitializeSystem", [&] {
        Log().Debug("Initialized");
        appStart.ReplaceCurrentState(StartState::Bootstrapping);
    });
    start.On("InitializeBootstrapServiceSystem", appStart, {AppStartMatcher::CurrentState()}, [&] {
        // Later states wake this system too, and they must not ask the server again.
        if (appStart.currentState().Value == StartState::Bootstrapping)
            contexts.plugins().bootstrapService()->Initialize();
    });
    AddFeatures(start, contexts, {GdprFeature, LoginServiceFeature, LoginResultFeature, SignInScreenFeature});
}

}  // namespace game
