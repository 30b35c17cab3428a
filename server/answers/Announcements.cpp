#include <algorithm>

#include "backend/AnnouncementType.h"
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
#include "util/Enum.h"

namespace game::practice {

namespace {

struct News {
    int id;
    AnnouncementType type;
    /// What it leads to.
    const char* parameter;
    /// Empty: the game has one.
    const char* picture;
    /// Without which it leads nowhere.
    const char* feature;
};

}  // namespace

using Type = AnnouncementType;

constexpr News allNews[] = {
    {1, Type::PlayBoard, "10", "places/lanternhollow-room", "announcements"},
    {2, Type::OpenBuyPanel, "", "backgrounds/lobby-special", "coinstore"},
    {3, Type::Informational, "", "", "announcements"},
    {4, Type::PlayWithFriends, "", "places/ambergate-room", "playwithfriends"},
    {5, Type::PlayMiniGame, "slotsminigame", "places/kingsfall-room", "slotsminigame"},
    {6, Type::SpecialBoards, "", "places/quickbell-room", "newlobbylayoutspecialboards"},
    {7, Type::OpenCoupon, "LANTERN", "places/lanternhollow-room", "coupons"},
    {8, Type::OpenChallenge, "", "places/starholm-room", "challengeunity"},
    {9, Type::OpenQuests, "", "places/mossford-room", "questsfeature"},
    {10, Type::OpenVault, "", "places/highfell-room", "vaultofcoins"},
    {11, Type::OpenTreasurePortal, "", "places/heatherdown-room", "treasureportal"},
    {12, Type::ForceUpdate, "", "backgrounds/lobby", "forceupdate"},
};

static const ConfigPart announcements([](Call& call, ConfigSignature& config) {
    if (!IsOn(call.server, "announcements")) return;
    for (const News& news : allNews) {
        if (!IsOn(call.server, news.feature) ||
            std::ranges::count(call.player->Get<Preferences>().Announcements, news.id))
            continue;
        AnnouncementsConfigSection announcement;
        announcement.Id = news.id;
        announcement.Type = ToWire(news.type);
        announcement.Closable = news.type != Type::ForceUpdate;
        announcement.Controls = std::make_shared<AnnouncementControlData>(AnnouncementControlData{news.parameter});
        if (*news.picture) announcement.Background = call.server.http.url() + "/art/" + news.picture + ".png";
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
