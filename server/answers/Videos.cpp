#include "practice/Videos.h"

#include <algorithm>

#include "analytics/ads/PracticeVideoRequest.h"
#include "backend/records/AdsConfig.h"
#include "backend/records/AdsPlacementData.h"
#include "backend/records/CollectRewardItemData.h"
#include "backend/records/EventsUpdate.h"
#include "backend/requests/VideoWatchedReport.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Configuration.h"
#include "server/answers/Messages.h"
#include "server/answers/Results.h"
#include "server/answers/Switches.h"
#include "util/Format.h"
#include "util/Guid.h"

namespace game::practice {

constexpr int videosADay = 5, inTheLobby = 1;
constexpr char placement[] = "Lobby";
constexpr std::int64_t coinsOfVideo = 150;

static std::vector<std::string>& WatchedBy(Player& player) {
    auto& videos = player.Get<practice::Videos>();
    if (videos.Day != Today()) videos = {Today(), {}};
    return videos.Watched;
}

/// The client plays another one only when it hears how many are left.
static void Tell(Player& player) {
    const int left = videosADay - static_cast<int>(WatchedBy(player).size());
    player.Get<EventsUpdate>().UpdAdsConfig =
        std::make_shared<AdsConfig>(AdsConfig{1, {{inTheLobby, videosADay, left, placement}}});
}

static const ConfigPart config([](Call& call, ConfigSignature&) {
    if (IsOn(call.server, "ironsourcead")) Tell(*call.player);
});

/// Who left one early, or for whom none came, finds the next one after a match.
static const ResultPart again("ironsourcead",
                              [](PracticeServer&, Player& player, const MatchResult&) { Tell(player); });

/// Whatever is reported, no more is paid than the day allows, and nothing twice.
static void Reward(PracticeServer& server, Player& player, const std::string& auction) {
    std::vector<std::string>& watched = WatchedBy(player);
    if (watched.size() == videosADay || std::ranges::count(watched, auction)) return;
    watched.push_back(auction);
    Tell(player);
    SendReward(server, player, {CoinsToCollect(server, coinsOfVideo)}, CollectMessageType::Ads,
               "Thank you for watching", placement);
}

/// Its films show the valley.
static const Answer<PracticeVideoRequest> film([](Call& call, const PracticeVideoRequest&) {
    PracticeVideo video{ToText(Guid::New()), {}};
    for (const char* place : {"mossford", "heatherdown", "ambergate"})
        video.Pictures.push_back(Format("{0}/art/places/{1}-card.png", call.server.http.url(), place));
    return video;
});

/// The company vouches for the video; the client itself is never believed.
static const Answer<VideoWatchedReport> report([](Call& call, const VideoWatchedReport& report) {
    Player* player = call.server.players.Find(report.UserId);
    if (!player || report.AuctionId.empty()) throw Refusal(404);
    Reward(call.server, *player, report.AuctionId);
});

static const Command watched("video", "the player has watched a video to its end",
                             [](PracticeServer& server, Player& player, const Command::Words&) {
                                 Reward(server, player, ToText(Guid::New()));
                             });

}  // namespace game::practice
