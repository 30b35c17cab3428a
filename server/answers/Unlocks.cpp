/*
 * Opens quests and mini games by level or by purchase. The features a player is known to have are
 * kept by name in the stored unlocks, and LevelToUnlock gives 1 for them, so IsUnlocked covers
 * both ways with one comparison. Reaching a level or buying goes through Unlock, which also raises
 * an event for the client, whereas the configuration records a feature without one.
 */
#include "server/answers/Unlocks.h"

#include <algorithm>

#include "backend/records/ConfigSignature.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/MiniGamesPopupConfig.h"
#include "backend/records/QuestsPopupConfig.h"
#include "practice/Experience.h"
#include "practice/Unlocks.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "server/answers/Payments.h"
#include "server/answers/Switches.h"

namespace game::practice {

namespace {

struct Lock {
    const char* feature;
    /// Without it there is nothing to open.
    const char* featureSwitch;
    int level;
    float dollars;
    /// How the client is told.
    bool EventsUpdate::*event;

    // Also the id that the popup sends, so what the client buys is found among the products below.
    std::string product() const { return std::string("unlock.") + feature; }
};

}  // namespace

constexpr Lock questLock{"quests", "questsfeature", 3, 1.99f, &EventsUpdate::QuestsUnlocked};
constexpr Lock miniGameLock{"mini-games", "minigamespopup", 4, 2.99f, &EventsUpdate::MiniGamesUnlocked};

static bool IsKnown(Player& player, const std::string& feature) {
    return std::ranges::count(player.Get<Unlocks>().Features, feature) > 0;
}

// A name other than "quests" gets the level of the mini games.
int LevelToUnlock(Player& player, const std::string& feature) {
    if (IsKnown(player, feature)) return 1;
    return feature == questLock.feature ? questLock.level : miniGameLock.level;
}

bool IsUnlocked(Player& player, const std::string& feature) {
    return player.Get<practice::Experience>().Level >= LevelToUnlock(player, feature);
}

static void Unlock(Player& player, const Lock& lock) {
    // Stops a second event for the same feature, for instance when a player who bought quests
    // reaches level 3 later.
    if (IsKnown(player, lock.feature)) return;
    player.Get<Unlocks>().Features.push_back(lock.feature);
    // The lock names the field, so one method serves both features.
    player.Get<EventsUpdate>().*lock.event = true;
}

static const Product quests(
    questLock.product(), "Quests", questLock.dollars, [](Call& call) { Unlock(*call.player, questLock); },
    "objects/scroll");
static const Product miniGames(
    miniGameLock.product(), "Mini games", miniGameLock.dollars, [](Call& call) { Unlock(*call.player, miniGameLock); },
    "prizes/case");

void UnlockAtLevelUp(const PracticeServer& server, Player& player) {
    // Runs through both locks, so a player who rises from 2 to 4 at once gets both.
    for (const Lock& lock : {questLock, miniGameLock})
        if (IsOn(server, lock.featureSwitch) && IsUnlocked(player, lock.feature)) Unlock(player, lock);
}

template <class TPopup>
static std::shared_ptr<TPopup> Show(Player& player, const Lock& lock) {
    auto popup = std::make_shared<TPopup>();
    popup->Price = lock.dollars;
    popup->ItemIdWeb = popup->ItemIdMobile = popup->ItemProductId = popup->ItemGuid = lock.product();
    // The client learns from this configuration that the feature is open, so it is recorded here
    // without an event, and Unlock stays silent about it afterwards.
    if (IsUnlocked(player, lock.feature) && !IsKnown(player, lock.feature))
        player.Get<Unlocks>().Features.push_back(lock.feature);
    return popup;
}

static const ConfigPart config([](Call& call, ConfigSignature& config) {
    config.QuestsPopupConfig = Show<QuestsPopupConfig>(*call.player, questLock);
    config.QuestsPopupConfig->IsQuestsEnabled = IsUnlocked(*call.player, questLock.feature);
    // The level of the lock itself, which stays 3 even for those who have bought quests.
    config.QuestsPopupConfig->LevelUnlock = questLock.level;
    config.MiniGamesPopup = Show<MiniGamesPopupConfig>(*call.player, miniGameLock);
    config.MiniGamesPopup->Enabled = IsUnlocked(*call.player, miniGameLock.feature);
    config.MiniGamesPopup->UnlockLevel = miniGameLock.level;
});

}  // namespace game::practice
