/*
 * Holds the server's list of quests as entities and derives from it what the lobby is told.
 * UpdateQuests merely leaves a request in the context; the answer arrives at TakeQuests, which
 * matches quests to entities by key, drops those that aren't listed and ends with the quest of the
 * day. That last step sets the marks of the boards, the timer and the notification. Searching and
 * sorting read the same group of entities and keep nothing of their own.
 */
#include "progression/quests/ClassicQuests.h"

#include <algorithm>

#include "app/Timers.h"
#include "backend/records/QuestInfo.h"
#include "backend/records/QuestsData.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Notifications.h"
#include "gameinfo/Quests.h"

namespace game {

static auto Quests(GameInfoContext& gameInfo) { return gameInfo.GetGroup(GameInfoMatcher::QuestInfo()).entities(); }

bool AreClassicQuestsOn(GameInfoContext& gameInfo) {
    return IsQuestsFeatureOn(gameInfo) && !IsTimedQuestsFeatureOn(gameInfo);
}

// Without a config the quests count as locked.
bool AreQuestsUnlocked(GameInfoContext& gameInfo) {
    return gameInfo.hasQuestsConfig() && gameInfo.questsConfig().IsQuestsEnabled;
}

void UpdateQuests(Contexts& contexts, bool areSeen) { contexts.gameInfo().ReplaceMakeQuestsUpdate(areSeen); }

static QuestInfoComponent Read(const QuestInfo& quest) {
    return {.Key = quest.Key,
            .Name = quest.Name,
            .Description = quest.Description,
            .Type = quest.Type,
            .Reward = quest.Reward,
            .IconUrl = quest.IconUrl,
            .Progress = quest.Progress,
            .ProgressCap = quest.ProgressCap,
            .Color = quest.Color,
            .SeenStatus = quest.SeenStatus,
            .Order = quest.Order,
            .IsTop = quest.IsTop,
            .MinBet = quest.MinBet,
            .Multiplier = quest.Multiplier,
            .Locations = quest.Locations,
            .SecondsRemain = quest.SecondsRemain};
}

/// What the boards of the lobby are marked by.
static void MarkBoards(GameInfoContext& gameInfo, const QuestInfoComponent* top) {
    // A quest that isn't played on a board sets no minimum bet. Its locations are judged
    // separately below, so they may still mark boards.
    const bool isPlayed = top && TypeOf(*top) != QuestType::InviteFriends && TypeOf(*top) != QuestType::CollectXQuests;
    if (isPlayed)
        gameInfo.ReplaceQuestsMinBet(top->MinBet);
    else if (gameInfo.hasQuestsMinBet())
        gameInfo.RemoveQuestsMinBet();
    if (top && !top->Locations.empty())
        gameInfo.ReplaceTopQuestLocations(top->Locations);
    else if (gameInfo.hasTopQuestLocations())
        gameInfo.RemoveTopQuestLocations();
}

/// The quest of the day: its time runs, and as long as the player hasn't seen it, the lobby tells of it.
static void TakeTopQuest(Contexts& contexts, bool isSeen) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    const QuestInfoComponent* top = nullptr;
    // The first one marked as top counts, should there be several.
    for (const GameInfoEntity& quest : Quests(gameInfo))
        if (!top && quest.questInfo().IsTop) top = &quest.questInfo();
    MarkBoards(gameInfo, top);
    const bool isOpen = top && top->SecondsRemain > 0;
    // A timer that already runs is left alone, so a repeated list doesn't start it anew. The floor
    // of 5 seconds means that 2 remaining seconds run as 5; since the end of the timer asks for
    // the list again, this spaces out the questions.
    if (isOpen && !IsTimerRunning(contexts.timers(), TimerName::TopQuest))
        StartTimer(contexts.timers(), TimerName::TopQuest, TimeSpan::FromSeconds(std::max(top->SecondsRemain, 5)),
                   TimeSpan::FromSeconds(1));
    if (isOpen && !isSeen && AreQuestsUnlocked(gameInfo))
        AddNotificationEntity(gameInfo, NotificationType::Quest);
    else
        RemoveNotificationEntity(gameInfo, NotificationType::Quest);
}

void TakeQuests(Contexts& contexts, const QuestsData& data, std::string_view replaced) {
    // An answer without a list changes nothing, whereas an empty list removes all quests.
    if (!data.Quests) return;
    GameInfoContext& gameInfo = contexts.gameInfo();
    std::vector<QuestInfo> list = *data.Quests;
    // New entities are created in this order, and quests of equal Order stay as the server sent
    // them.
    std::ranges::stable_sort(list, {}, &QuestInfo::Order);
    const auto isListed = [&](const GameInfoEntity& quest) {
        return std::ranges::count(list, quest.questInfo().Key, &QuestInfo::Key) > 0;
    };

    // The place is looked up before the list is written, while its entity still carries the old
    // key.
    GameInfoEntity* place = FindQuest(gameInfo, replaced);
    for (const QuestInfo& quest : list) {
        GameInfoEntity* entity = FindQuest(gameInfo, quest.Key);
        // The first new quest moves into the replaced one's entity, so a note that holds on to
        // that entity stays. With A and B present, B replaced and the list A, C, D, C finds no
        // entity and takes B's. From then on that entity carries a listed key, so the place is no
        // longer free and D gets an entity of its own.
        if (!entity && place && !isListed(*place)) entity = place;
        (entity ? *entity : gameInfo.CreateEntity()).Put(Read(quest));
    }
    for (GameInfoEntity& quest : Quests(gameInfo))
        if (!isListed(quest)) quest.Destroy();
    TakeTopQuest(contexts, data.Ack);
}

// The pointer is good until the quest is destroyed, which the next list can do: keep the key
// across a question to the server and search again.
GameInfoEntity* FindQuest(GameInfoContext& gameInfo, std::string_view key) {
    for (GameInfoEntity& quest : Quests(gameInfo))
        if (quest.questInfo().Key == key) return &quest;
    return nullptr;
}

std::vector<GameInfoEntity*> SortedQuests(GameInfoContext& gameInfo) {
    std::vector<GameInfoEntity*> quests;
    for (GameInfoEntity& quest : Quests(gameInfo)) quests.push_back(&quest);
    std::ranges::stable_sort(quests, {}, [](const GameInfoEntity* entity) {
        const QuestInfoComponent& quest = entity->questInfo();
        // False sorts before true, hence the negations. A ready quest of Order 5 gives (false,
        // true, 5) and precedes an unready top quest (true, false, 1), which precedes an ordinary
        // one (true, true, 0).
        return std::tuple(!IsReadyToCollect(quest), !quest.IsTop, quest.Order);
    });
    return quests;
}

bool IsAnyQuestReady(GameInfoContext& gameInfo) {
    return std::ranges::any_of(Quests(gameInfo),
                               [](const GameInfoEntity& quest) { return IsReadyToCollect(quest.questInfo()); });
}

}  // namespace game
