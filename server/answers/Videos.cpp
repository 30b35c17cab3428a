#include "practice/Videos.h"
#include "backend/records/AdsConfig.h"
#include "backend/records/AdsPlacementData.h"
#include "backend/records/EventsUpdate.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Configuration.h"
#include "server/answers/Messages.h"
#include "server/answers/Switches.h"

namespace game::practice {

constexpr int videosADay = 5, inTheLobby = 1;
constexpr std::int64_t coinsOfVideo = 150;

static practice::Videos& VideosOf(Player& player) {
    auto& videos = player.Get<practice::Videos>();
    if (videos.Day != Today()) videos = {Today(), 0};
    return videos;
}

/// The client plays another one only when it hears how many are left.
static void Tell(Player& player) {
    const int left = videosADay - VideosOf(player).Watched;
    player.Get<EventsUpdate>().UpdAdsConfig =
        std::make_shared<AdsConfig>(AdsConfig{1, {{inTheLobby, videosADay, left, "Lobby"}}});
}

static const ConfigPart config([](Call& call, ConfigSignature&) {
    if (IsOn(call.server, "ironsourcead")) Tell(*call.player);
});

/// What a network of advertisers would report: it isn't the client's word that pays.
static const Command watched("video", [](PracticeServer& server, const Command::Words&) {
    for (Player* player : server.players.All()) {
        if (VideosOf(*player).Watched == videosADay) continue;
        ++VideosOf(*player).Watched;
        Tell(*player);
        SendCoins(server, *player, coinsOfVideo, CollectMessageType::Ads, "Thank you for watching");
    }
    server.players.Save();
});

}  // namespace game::practice
