#include <algorithm>

#include "backend/records/AnnouncementButton.h"
#include "backend/records/AnnouncementControlData.h"
#include "backend/records/AnnouncementsConfigSection.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Popups.h"
#include "backend/requests/AcknowledgeAnnouncementShownRequest.h"
#include "backend/requests/AnnouncementClaimRequest.h"
#include "practice/Preferences.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "server/answers/Switches.h"

namespace game::practice {

namespace {

struct News {
    int id;
    const char* type;
    /// What it leads to.
    const char* parameter;
    const char* picture;
};

}  // namespace

constexpr News allNews[] = {
    {1, "play_board", "10", "places/lanternhollow-room"},
    {2, "open_buy_panel", "", "backgrounds/lobby-special"},
};

static const ConfigPart announcements([](Call& call, ConfigSignature& config) {
    if (!IsOn(call.server, "announcements")) return;
    for (const News& news : allNews) {
        if (std::ranges::count(call.player->Get<Preferences>().Announcements, news.id)) continue;
        AnnouncementsConfigSection announcement;
        announcement.Id = news.id;
        announcement.Type = news.type;
        announcement.Closable = true;
        announcement.Controls = std::make_shared<AnnouncementControlData>(AnnouncementControlData{news.parameter});
        announcement.Background = call.server.http.url() + "/art/" + news.picture + ".png";
        config.Popups->Announcements.push_back(std::move(announcement));
    }
});

static void MarkSeen(Player& player, int id) {
    auto& seen = player.Get<Preferences>().Announcements;
    if (!std::ranges::count(allNews, id, &News::id)) throw Refusal(404);
    if (!std::ranges::count(seen, id)) seen.push_back(id);
}

static const Answer<AcknowledgeAnnouncementShownRequest> seen([](Call& call,
                                                                 const AcknowledgeAnnouncementShownRequest& request) {
    MarkSeen(*call.player, request.AnnouncementId);
});

static const Answer<AnnouncementClaimRequest> claim([](Call& call, const AnnouncementClaimRequest& request) {
    MarkSeen(*call.player, request.AnnouncementId);
});

}  // namespace game::practice
