/*
 * Asks the practice server once per Initialize how the game was installed, and spreads the answer:
 * the id goes to the plugins, the campaign to the game info and the link to the link handling.
 * Parameters and events only reach the debug log.
 */
#include "platform/mobile/PracticeAttribution.h"

#include "backend/Ask.h"
#include "contexts/GameInfo.h"
#include "contexts/Plugins.h"
#include "platform/links/Links.h"
#include "platform/mobile/PracticeInstallationRequest.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

static const Logger logger(typeid(PracticeAttribution));

void PracticeAttribution::Initialize(std::int64_t) {
    Ask(_contexts, PracticeInstallationRequest(), [&](const PracticeInstallation& installation) {
        _contexts.plugins().ReplaceAttributionId(installation.Id);
        // The id is set in any case, but an empty campaign makes no entity.
        if (!installation.Campaign.empty())
            _contexts.gameInfo().CreateEntity().AddAttrConversionDataResponse(installation.Network,
                                                                              installation.Campaign);
        if (!installation.Link.empty()) ReceiveLink(installation.Link);
    });
}

void PracticeAttribution::SetSessionParameter(const std::string& name, const std::string& value) {
    logger.Debug("{0}: {1}", name, value);
}

void PracticeAttribution::Track(const AttributionEvent& event) {
    std::string parameters;
    // Each pair brings its own leading space, so "level" and "3" add " level=3".
    for (const auto& [name, value] : event.Parameters) parameters += " " + name + "=" + value;
    logger.Debug("{0} event has been tracked!{1}", event.Name, parameters);
}

}  // namespace game
