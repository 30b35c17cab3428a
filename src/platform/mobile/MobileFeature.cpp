/*
 * Gathers the features of a mobile build and adds a few small systems of its own. These ask the
 * server for loading tips at the start, quit the application on request and clean up the entities
 * of the mobile context that are ready to be destroyed.
 */
#include "app/BuildSettings.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/LoadingTips.h"
#include "backend/requests/GetLoadingTipsRequest.h"
#include "contexts/DI.h"
#include "contexts/Mobile.h"

namespace game {

FeatureRules AdsFeature, AttributionFeature, BackButtonFeature, LinksFeature, MarketingSourceFeature,
    PushNotificationsFeature;

/// What only phones and tablets do.
void MobileFeature(ecs::Feature& features, Contexts& contexts) {
    MobileContext& mobile = contexts.mobile();

    features.AtStart("LoadingTipsSystem", [&] {
        // The tips are replaced only when the answer arrives, so whoever reads them must cope with
        // their absence.
        Ask(contexts, GetLoadingTipsRequest(),
            [&](const LoadingTips& answer) { mobile.ReplaceLoadingTipMessages(answer.Tips); });
    });
    AddFeatures(features, contexts, {BackButtonFeature, MarketingSourceFeature, PushNotificationsFeature});
    features.On("ApplicationQuitSystem", mobile, {MobileMatcher::ApplicationQuit()}, [&] {
        // On other platforms this system lets the request pass without effect.
        if (BuildSettings::CurrentPlatform() == BuildPlatform::Android) contexts.dI().application()->Quit();
    });
    AddFeatures(features, contexts, {LinksFeature, AttributionFeature, AdsFeature});
    features.Add<ecs::NextFrameCleanupSystem>(mobile, MobileMatcher::ReadyToDestroy());
}

}  // namespace game
