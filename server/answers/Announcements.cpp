/*
 * Puts news of the game's features into a player's configuration and remembers what they have seen
 * of it. The table is filtered by switches, by level and by the list in Preferences, and what is
 * left becomes popup sections. When the client reports an announcement as shown or claimed, its id
 * joins that list, so the next configuration leaves it out; a forced update takes no notice of the
 * list. The command writes to the same list by hand.
 */
#include <algorithm>

#include "backend/AnnouncementType.h"
#include "backend/records/AnnouncementButton.h"
#include "backend/records/AnnouncementControlData.h"
#include "backend/records/AnnouncementsConfigSection.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Popups.h"
#include "backend/requests/AcknowledgeAnnouncementShownRequest.h"
#include "backend/requests/AnnouncementClaimRequest.h"
#include "practice/Experience.h"
#include "practice/Preferences.h"
#include "practice/Wallet.h"
#include "practice/Wishes.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "server/answers/Flow.h"
#include "server/answers/Switches.h"
#include "util/Enum.h"

namespace game::practice {

namespace {

// One row for each announcement. The id is what Preferences keeps as seen, so an old id given to
// new content would hide it from players who saw the old.
struct News {
    int id;
    AnnouncementType type;
    /// What it leads to.
    const char* parameter;
    const char* picture;
    /// Without which it leads nowhere.
    const char* feature;
    // Rows that leave this out are open from level 1, once the player has staked.
    int minLevel = 1;
};

}  // namespace

using Type = AnnouncementType;

constexpr News allNews[] = {
    {1, Type::PlayBoard, "10", "lanterns", "announcements", 5},
    {2, Type::OpenBuyPanel, "", "coins", "coinstore"},
    {3, Type::Informational, "", "wins", "announcements"},
    {4, Type::PlayWithFriends, "", "friends", "playwithfriends"},
    {5, Type::PlayMiniGame, "slotsminigame", "games", "slotsminigame", 4},
    {6, Type::SpecialBoards, "", "board", "newlobbylayoutspecialboards", 5},
    {7, Type::OpenCoupon, "LANTERN", "coupon", "coupons"},
    {8, Type::OpenChallenge, "", "challenge", "challengeunity"},
    {9, Type::OpenQuests, "", "quests", "questsfeature", 3},
    {10, Type::OpenVault, "", "vault", "vaultofcoins"},
    {11, Type::OpenTreasurePortal, "", "portal", "treasureportal", 3},
    {12, Type::ForceUpdate, "", "update", "forceupdate"},
    {13, Type::CrossPromotion, "https://example.org/vale", "tournament", "partners"},
};

/// The client has words for all other buttons.
static std::shared_ptr<AnnouncementButton> ButtonOf(const News& news, const std::string& art) {
    // The caller's art ends with a slash, so file names can be appended directly.
    if (news.type != Type::OpenVault && news.type != Type::OpenTreasurePortal) return nullptr;
    return std::make_shared<AnnouncementButton>(
        AnnouncementButton{art + "key-pressed.png", art + "key-rest.png", art + "key-hover.png", 0, 184});
}

/// Newcomers have enough to discover.
static bool IsFor(Player& player, const News& news) {
    // A forced update passes before anything else is asked, so neither level nor an earlier sight
    // of it holds it back. The rest need a first stake, the level and an id not yet seen: row 1
    // stays hidden at level 4 and shows at 5.
    return news.type == Type::ForceUpdate ||
           (player.Get<practice::Wallet>().HasStaked && player.Get<practice::Experience>().Level >= news.minLevel &&
            !std::ranges::count(player.Get<Preferences>().Announcements, news.id));
}

static const ConfigPart announcements([](Call& call, ConfigSignature& config) {
    const std::string art = call.server.http.url() + "/art/posters/";
    for (const News& news : allNews) {
        // Both switches must be on, the general one and the feature's own, so that news does not
        // lead to something that is turned off. This goes for a forced update too.
        if (!IsOn(call.server, "announcements") || !IsOn(call.server, news.feature) || !IsFor(*call.player, news))
            continue;
        AnnouncementsConfigSection announcement;
        announcement.Id = news.id;
        announcement.Type = ToWire(news.type);
        announcement.Closable = news.type != Type::ForceUpdate;
        announcement.Controls = std::make_shared<AnnouncementControlData>(AnnouncementControlData{news.parameter});
        announcement.Background = art + news.picture + ".png";
        announcement.Button = ButtonOf(news, art);
        // Popups is dereferenced unchecked, so it has to be set before this part runs.
        config.Popups->Announcements.push_back(std::move(announcement));
    }
    if (!config.Popups->Announcements.empty()) Wish(*call.player, "Announcement");
});

static const Command announce("announce play_board", "from the next start on the player hears of this and nothing else",
                              [](PracticeServer&, Player& player, const Command::Words& words) {
                                  auto& seen = player.Get<Preferences>().Announcements;
                                  seen.clear();
                                  // Works by exclusion: rows of other types are entered as seen.
                                  // Level and switches still count, so play_board needs level 5. A
                                  // word that matches no type marks the whole table.
                                  for (const News& news : allNews)
                                      if (ToWire(news.type) != words.at(0)) seen.push_back(news.id);
                                  // IsFor asks for a first stake, which a fresh player lacks.
                                  player.Get<practice::Wallet>().HasStaked = true;
                                  // The reset comes first, or it would undo the two values set
                                  // below.
                                  player.Get<practice::Wishes>() = {};
                                  player.Get<practice::Wishes>().Peace = 0;
                                  player.Get<practice::Wishes>().First = 1;
                              });

static void MarkSeen(Player& player, int id) {
    auto& seen = player.Get<Preferences>().Announcements;
    // Refused before the list is touched, so an unknown id does not get into it.
    if (!std::ranges::count(allNews, id, &News::id)) throw Refusal(404);
    // An id may be reported as shown and again as claimed; it is entered once.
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
