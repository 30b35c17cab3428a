/*
 * Brings the quest entities in line with the server's answers and answers questions about them.
 * Data goes from TakeTimedQuests through TakeSection to TakeCard, which update the entities they
 * know and create the others. A revision that rises with each answer taken lets
 * TakeUnlessOvertaken recognise one that comes too late. The other functions find cards and
 * sections, and work out news, boards and bets.
 */
#include "progression/timed_quests/TimedQuests.h"

#include <algorithm>

#include "backend/records/TimedQuestScreenData.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Quests.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/Quests.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

static auto Cards(QuestsContext& quests) { return quests.GetGroup(QuestsMatcher::Card()).entities(); }

/// A week's quests are all open from the start, and leave the list when they are done.
static QuestCardState StateOf(TimedQuestSection section, QuestCardState state) {
    using enum QuestCardState;
    // Daily states pass unchanged. A weekly card that arrives as Completed, for instance, is
    // logged and treated as Active.
    if (section != TimedQuestSection::Weekly || state == Active || state == ReadyToCollect) return state;
    Log().Error("[TopQuestCardView.IsValidState] State {0} is not valid for {1} quest card.", state, section);
    return Active;
}

static void TakeCard(QuestsContext& quests, const TimedQuestSectionData& section, const TimedQuestInfo& quest) {
    // Reusing the entity keeps what isn't set here, such as the mark that its prize is being
    // collected.
    QuestsEntity* known = FindQuestCard(quests, quest.Key);
    QuestsEntity& card = known ? *known : quests.CreateEntity();
    card.ReplaceQuestCardState(StateOf(section.SectionType, quest.State));
    card.ReplaceQuestLockOption(section.LockOption);
    card.ReplacePreferredLocations(quest.Locations);
    card.ReplaceProgress(quest.Progress);
    // Put last, because a new entity counts as a card only from here on; its state and progress
    // are then already in place.
    card.Put(CardComponent{.Type = section.SectionType,
                           .Key = quest.Key,
                           .Name = quest.Name,
                           .Description = quest.Description,
                           .QuestType = static_cast<TimedQuestType>(quest.Type),
                           .RewardAmount = quest.Reward,
                           .IconUrl = quest.IconUrl,
                           .ProgressCap = quest.ProgressCap,
                           .MinBet = quest.MinBet,
                           .Order = quest.Order});
}

static void TakeSection(QuestsContext& quests, const TimedQuestSectionData& data) {
    QuestsEntity* known = GetSection(quests, data.SectionType);
    QuestsEntity& section = known ? *known : quests.CreateEntity();
    section.ReplaceSection(data.SectionType, data.ResetTime);
    // The server's word replaces the flags that the game has set for itself.
    section.isAcknowledged(data.Acknowledged);
    section.isInfoAcknowledged(data.InfoAcknowledged);
    section.ReplaceAlertTimerCountdown(data.AlertTimer);
    // With cards a, b and c here and b, c and d in the data, a is destroyed, b and c are updated
    // and d is created. Cards of the other section are left alone.
    for (QuestsEntity& card : Cards(quests))
        if (card.card().Type == data.SectionType &&
            !std::ranges::count(data.Quests, card.card().Key, &TimedQuestInfo::Key))
            card.Destroy();
    for (const TimedQuestInfo& quest : data.Quests) TakeCard(quests, data, quest);
}

/// Grows with each answer that was taken.
static int RevisionOf(QuestsContext& quests) { return quests.hasRevision() ? quests.revision().Value : 0; }

void TakeTimedQuests(QuestsContext& quests, const TimedQuestScreenData& data) {
    // From here on, the answers to questions asked earlier count as overtaken.
    quests.ReplaceRevision(RevisionOf(quests) + 1);
    quests.ReplaceLevelToUnlockFeature(data.LevelToUnlock);
    for (const TimedQuestSectionData& section : data.QuestScreenData)
        if (section.SectionType == TimedQuestSection::Daily || section.SectionType == TimedQuestSection::Weekly)
            TakeSection(quests, section);
        else
            Log().Info("Quests of section {0} have no place", section.SectionType);
}

std::function<void(const TimedQuestScreenData&)> TakeUnlessOvertaken(QuestsContext& quests) {
    // Two questions asked at revision 4 both remember 4. The first answer raises it to 5, so the
    // second is dropped and an update is requested. The context is held by reference and must
    // outlive the answer.
    return [&, revision = RevisionOf(quests)](const TimedQuestScreenData& answer) {
        if (revision == RevisionOf(quests))
            TakeTimedQuests(quests, answer);
        else
            quests.CreateEntity().isRequestTQUpdate(true);
    };
}

// The entity may be destroyed by the next answer, so code that waits should keep the key and
// search again.
QuestsEntity* FindQuestCard(QuestsContext& quests, std::string_view key) {
    for (QuestsEntity& card : Cards(quests))
        if (card.card().Key == key) return &card;
    return nullptr;
}

QuestsEntity* GetSection(QuestsContext& quests, TimedQuestSection type) {
    for (QuestsEntity& section : quests.GetGroup(QuestsMatcher::Section()).entities())
        if (section.section().Section == type) return &section;
    return nullptr;
}

TimerName TimerOf(TimedQuestSection section) {
    // Anything but Weekly gets the daily timer, which suffices because TakeTimedQuests lets in
    // only these two sections.
    return section == TimedQuestSection::Weekly ? TimerName::TQWeeklyQuest : TimerName::TQDailyQuest;
}

bool IsReadyToCollect(const QuestsEntity& card) {
    // A card whose prize is already being collected isn't offered a second time.
    return card.questCardState().Value == QuestCardState::ReadyToCollect && !card.isCollectQuest();
}

bool HasNews(QuestsContext& quests, TimedQuestSection type) {
    const QuestsEntity* section = GetSection(quests, type);
    // An unacknowledged section is news even without cards. After that, one card that is ready to
    // collect is enough, and without the section itself there is no news.
    return section && (!section->isAcknowledged() || std::ranges::any_of(Cards(quests), [&](const QuestsEntity& card) {
               return card.card().Type == type && IsReadyToCollect(card);
           }));
}

/// By their bets.
static std::vector<GameInfoEntity*> PreferredBoards(const Contexts& contexts, const QuestsEntity& card) {
    std::vector<GameInfoEntity*> boards;
    // Locations without a level, or whose level isn't meant for quests, are left out, so the
    // result may be empty even when the server named some.
    for (const int location : card.preferredLocations().Keys)
        if (GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), std::to_string(location));
            board && IsQuestLevel(board->levelInfo()))
            boards.push_back(board);
    // The smallest bet comes first, and both callers rely on it: bets of 500, 100 and 200 become
    // 100, 200, 500.
    std::ranges::stable_sort(boards, {}, [](const GameInfoEntity* board) { return board->levelInfo().Bet; });
    return boards;
}

GameInfoEntity* FindQuestBoard(Contexts& contexts, const QuestsEntity& card) {
    PlayerDataContext& player = contexts.playerData();
    const int level = PlayerProfile(player).level().Value;
    // The server named no boards, so the quest's smallest bet, the player's preferred one and the
    // level decide.
    if (card.preferredLocations().Keys.empty())
        return GetTimedQuestPreferredLevel(contexts.gameInfo(), card.card().MinBet,
                                           GetQuestPreferredBet(player, card.card().MinBet), level);
    std::vector<GameInfoEntity*> boards = PreferredBoards(contexts, card);
    std::erase_if(boards, [&](const GameInfoEntity* board) { return !IsLevelUnlocked(*board, level); });
    // The highest bet that the player has unlocked: of 100, 200 and 500 with the last one locked,
    // it is 200. If all are locked there is no board, and the choice by bet above isn't tried.
    return boards.empty() ? nullptr : boards.back();
}

std::int64_t GetQuestMinBet(const Contexts& contexts, const QuestsEntity& card) {
    const std::vector<GameInfoEntity*> boards = PreferredBoards(contexts, card);
    // The player's level plays no part, so a locked board can set the smallest bet. The card's own
    // MinBet serves when no preferred board is usable.
    return boards.empty() ? card.card().MinBet : boards.front()->levelInfo().Bet;
}

}  // namespace game
