#include "platform/mobile/MobileFeature.h"

#include "app/BuildSettings.h"
#include "app/Features.h"
#include "backend/records/LoadingTips.h"
#include "backend/requests/GetLoadingTipsRequest.h"
#include "contexts/Mobile.h"
#include "gameinfo/Ask.h"

namespace game {

FeatureRules BackButtonFeature, LinksFeature, MarketingSourceFeature, PushNotificationsFeature;

MobileFeature::MobileFeature(Contexts& contexts, std::function<void()> quit) {
    MobileContext& mobile = contexts.mobile();

    AtStart("LoadingTipsSystem", [&] {
        Ask(contexts, GetLoadingTipsRequest(),
            [&](const LoadingTips& answer) { mobile.ReplaceLoadingTipMessages(answer.Tips); });
    });
    Add(BackButtonFeature, contexts);
    Add(MarketingSourceFeature, contexts);
    Add(PushNotificationsFeature, contexts);
    On("ApplicationQuitSystem", mobile, {MobileMatcher::ApplicationQuit()}, [quit = std::move(quit)] {
        if (BuildSettings::CurrentPlatform() == BuildPlatform::Android) quit();
    });
    Add(LinksFeature, contexts);
    Add<ecs::NextFrameCleanupSystem>(mobile, MobileMatcher::ReadyToDestroy());
}

}  // namespace game
