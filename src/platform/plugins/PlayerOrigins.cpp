/*
 * Gathers two things out of the Plugins context: the marketing source with the lowest priority
 * number, and the profiles of the services whose login flag is set. The profiles go through a
 * callback because Google's token comes that way.
 */
#include "platform/plugins/PlayerOrigins.h"

#include "backend/records/MtcInfo.h"
#include "backend/records/Profile.h"
#include "contexts/Plugins.h"
#include "platform/plugins/IdentityServices.h"

namespace game {

std::optional<MtcInfo> GetMarketingSource(PluginsContext& plugins) {
    const auto sources = plugins.GetGroup(PluginsMatcher::MarketingSource()).entities();
    // The lowest number wins, and the first found among equals: of 3, 1, 1 the second is taken.
    const auto first = std::min_element(sources.begin(), sources.end(), [](PluginsEntity& a, PluginsEntity& b) {
        return a.marketingSource().Priority < b.marketingSource().Priority;
    });
    if (first == sources.end()) return {};
    const MarketingSourceComponent& source = (*first).marketingSource();
    return MtcInfo{source.Campaign, source.Network, false};
}

void GetProfilesData(PluginsContext& plugins, std::function<void(std::vector<Profile>)> callback) {
    std::vector<Profile> profiles;
    if (plugins.isFacebookLoggedIn())
        profiles.push_back({plugins.facebookService()->GetToken(), LoginType::Facebook, {}});
    if (plugins.isAppleLoggedIn()) {
        const IAppleService& apple = *plugins.appleService();
        profiles.push_back({apple.GetToken(), LoginType::AppleSignIn, {apple.GetUserNickname()}});
    }
    // Without Google the callback runs before this function returns, even with an empty list.
    if (!plugins.isGoogleGameServicesLoggedIn()) return callback(std::move(profiles));
    plugins.googleGameService()->GetToken(
        [profiles = std::move(profiles), callback = std::move(callback)](const std::string& token) mutable {
            // The list is moved out below, so this must run once per request.
            profiles.push_back({token, LoginType::GoogleGameServices, {}});
            callback(std::move(profiles));
        });
}

}  // namespace game
