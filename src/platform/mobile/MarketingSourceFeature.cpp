#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/MtcInfo.h"
#include "backend/records/UserInfo.h"
#include "backend/records/UserTemplate.h"
#include "backend/requests/SetConversionDataRequest.h"
#include "contexts/Mobile.h"
#include "contexts/Plugins.h"
#include "gameinfo/Ask.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"
#include "platform/plugins/PlayerOrigins.h"

namespace game {

static void Send(Contexts& contexts) {
    const ConfigSignature* config = FindConfig(contexts.gameInfo());
    const std::optional<MtcInfo> source = GetMarketingSource(contexts.plugins());
    if (!source || !config || !config->UserInfo || !config->UserInfo->Template) return;
    contexts.mobile().isSendMarketingSource(false);
    const SetConversionDataRequest request{source->Source, source->Affid, config->UserInfo->Template->IsNew};
    Tell(contexts, request);
}

/// Tells the server what has led the player here: as soon as both are known, and whenever there is a better answer.
void MarketingSourceFeature(ecs::Feature& source, Contexts& contexts) {
    MobileContext& mobile = contexts.mobile();

    OnConfig(source, "SendConversionDataOnConfigSystem", contexts,
             [&](const ConfigSignature&) { mobile.isSendMarketingSource(true); });
    source.On("SendConversionOnDataSystem", contexts.plugins(), {PluginsMatcher::MarketingSource()},
              [&] { mobile.isSendMarketingSource(true); });
    source.On("SendConversionDataSystem", mobile, {MobileMatcher::SendMarketingSource()}, [&] { Send(contexts); });
}

}  // namespace game
