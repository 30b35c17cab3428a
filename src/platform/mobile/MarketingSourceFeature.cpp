#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/MtcInfo.h"
#include "backend/records/UserInfo.h"
#include "backend/records/UserTemplate.h"
#include "backend/requests/SetConversionDataRequest.h"
#include "contexts/Plugins.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"
#include "platform/plugins/PlayerOrigins.h"

namespace game {

static void Send(Contexts& contexts) {
    const ConfigSignature* config = FindConfig(contexts.gameInfo());
    const std::optional<MtcInfo> source = GetMarketingSource(contexts.plugins());
    if (!source || !config || !config->UserInfo || !config->UserInfo->Template) return;
    Tell(contexts, SetConversionDataRequest{source->Source, source->Affid, config->UserInfo->Template->IsNew});
}

/// Tells the server what has led the player here: as soon as both are known, and whenever there is a better answer.
void MarketingSourceFeature(ecs::Feature& source, Contexts& contexts) {
    OnConfig(source, "SendConversionDataOnConfigSystem", contexts, [&](const ConfigSignature&) { Send(contexts); });
    source.On("SendConversionOnDataSystem", contexts.plugins(), {PluginsMatcher::MarketingSource()},
              [&] { Send(contexts); });
}

}  // namespace game
