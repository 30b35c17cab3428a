/*
 * Spreads the events of one answer over the contexts: each one present raises a flag or puts its
 * data on an entity there. RequestBase::OnReceive calls ApplyEvents once it has read the events.
 * Flags are only raised here, never lowered, so the same news twice changes nothing more, while
 * events with data of their own mostly get a new entity each time. Quest progress takes a longer
 * way: it is first reduced to one entry per quest and then matched with what is already known.
 */
#include "backend/http/ResponseEvents.h"

#include <algorithm>

#include "backend/hubs/HubCalls.h"
#include "backend/records/AdsConfig.h"
#include "backend/records/ChallengeUpdateData.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/RateUsUpdateData.h"
#include "backend/records/UpdSpecialsale.h"
#include "backend/records/UpdateAchievementsData.h"
#include "backend/records/UpdateBreakTheBoardData.h"
#include "backend/records/UpdateBtbPromotionEndData.h"
#include "contexts/Achievements.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Quests.h"
#include "engine/Log.h"
#include "gameinfo/FeatureSwitches.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("ResponseEvents");

/// The furthest progress of each quest, in the order the quests are first mentioned.
template <class TProgress>
static std::vector<TProgress> Furthest(const std::vector<TProgress>& updates) {
    // Updates A:3, B:1, A:5, A:4 give A:5, B:1: a later but lower value doesn't set a quest back,
    // and its place in the order stays.
    std::vector<TProgress> furthest;
    for (const TProgress& update : updates) {
        // Searched anew on each turn, as push_back may invalidate iterators from an earlier one.
        const auto known = std::ranges::find(furthest, update.QuestId, &TProgress::QuestId);
        if (known == furthest.end())
            furthest.push_back(update);
        else
            known->Progress = std::max(known->Progress, update.Progress);
    }
    return furthest;
}

static void UpdateQuestProgress(const std::vector<QuestProgressData>& updates, PlayerDataContext& player) {
    // Fetched once before the loop. That is enough because Furthest leaves each quest only once,
    // so no turn has to find an entity that an earlier one created.
    const auto known = player.GetGroup(PlayerDataMatcher::QuestProgress()).entities();
    for (const QuestProgressData& update : Furthest(updates)) {
        const auto isSame = [&](const PlayerDataEntity& entity) {
            return entity.questProgress().QuestKey == update.QuestId;
        };
        const auto found = std::find_if(known.begin(), known.end(), isSame);
        PlayerDataEntity& entity = found != known.end() ? *found : player.CreateEntity();
        // Overwrites what is stored, even with a lower value: only updates within the same answer
        // are compared. Timed quests differ, see below.
        entity.ReplaceQuestProgress(update.QuestId, update.Progress, false);
    }
}

/// -1 without a card of this quest.
static int GetCurrentQuestProgressValue(const std::string& questKey, QuestsContext& quests) {
    // A card without progress counts as 0, which keeps it apart from the -1 for no card at all.
    for (const QuestsEntity& entity : quests.GetGroup(QuestsMatcher::Card()).entities())
        if (entity.card().Key == questKey) return entity.hasProgress() ? entity.progress().Value : 0;
    engine::LogError(
        Format("[TQ] Progress event for questKey:\"{0}\" - was received, but there in no card info on the "
               "client side.",
               questKey));
    return -1;
}

static void UpdateTimedQuestProgress(const std::vector<TimedQuestProgressData>& updates, QuestsContext& quests) {
    const auto known = quests.GetGroup(QuestsMatcher::ProgressAction()).entities();
    for (const TimedQuestProgressData& update : Furthest(updates)) {
        const int current = GetCurrentQuestProgressValue(update.QuestId, quests);
        // Only real progress goes on. With the card at 4, an update to 7 makes an action from 4 to
        // 7, while updates to 4 or 3 are dropped. The -1 has to be tested by itself, since it is
        // lower than any normal progress and would pass the comparison.
        if (current == -1 || current >= update.Progress) continue;
        const auto isSame = [&](const QuestsEntity& entity) {
            return entity.progressAction().QuestKey == update.QuestId;
        };
        const auto found = std::find_if(known.begin(), known.end(), isSame);
        // An action already there for this quest is reused, so a quest doesn't gather several. Its
        // start is taken from the card again, not from the older action.
        QuestsEntity& entity = found != known.end() ? *found : quests.CreateEntity();
        entity.ReplaceProgressAction(update.QuestId, current, update.Progress);
    }
}

/// Break-the-Board and achievements count alike.
static bool IsScore(const auto& score) { return score && score->TotalScore >= 0 && !score->BenchmarkId.empty(); }

// The tests don't exclude each other, as one answer may carry several events. Scores are passed
// over when they are null, have a negative total or lack a BenchmarkId; a total of 0 is let
// through.
void ApplyEvents(const EventsUpdate& events, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    GameFlowContext& gameFlow = contexts.gameFlow();

    if (events.UpdXp) {
        logger.Debug("Request Base>> Some request contains Xp Progress update flag");
        gameInfo.isXpProgress(true);
    }
    // An update without an Id is dropped, as no challenge could be matched to it.
    if (const auto& update = events.UpdChallenge; update && update->Id)
        contexts.challenge().CreateEntity().AddChallengeUpdate(update->Id, update->IsEnded, update->Status,
                                                               update->BenchmarkId, update->BenchmarkStatus);
    // The same flag that RequestManager raises when an answer is lost, so coins are refreshed in
    // one way for both.
    if (events.UpdCoins) gameInfo.isCoinsUpdate(true);
    if (events.UpdViStore) gameInfo.isVirtualItemsStoreUpdateRequired(true);
    // Each event gets an entity of its own, so a second one doesn't overwrite a first that is
    // still there.
    if (events.UpdRateus) gameFlow.CreateEntity().AddRateUsEvent(events.UpdRateus->Event);
    if (events.UpdSpecialsale && !events.UpdSpecialsale->Id.empty())
        gameInfo.CreateEntity().AddPendingSpecialSale(events.UpdSpecialsale);
    if (events.UpdChallengeEnded) contexts.challenge().isChallengeTimeIsOver(true);
    if (events.MiniGamesUnlocked) gameInfo.isMiniGamesUnlocked(true);
    if (events.UpdStore) gameInfo.isStoreUpdateRequired(true);
    if (events.UpdL) gameInfo.isUpdateLevelInfos(true);
    // Called without a test, since an empty list leaves both contexts as they are.
    UpdateQuestProgress(events.QuestsProgress, contexts.playerData());
    UpdateTimedQuestProgress(events.TimedQuestsProgress, contexts.quests());
    // With timed quests switched on, the news of unlocked quests is dropped, not kept for later.
    if (events.QuestsUnlocked && !IsTimedQuestsFeatureOn(gameInfo)) gameFlow.isQuestUnlockedEvent(true);
    if (events.SwitchSession) gameFlow.isSwitchSessionEvent(true);
    if (events.FirstNQuests) gameFlow.isFirstNQuests(true);
    if (events.FbConnectionPopupLowBalance) gameFlow.isShowFbConnectionPopup(true);
    if (const auto& score = events.UpdBreakTheBoardScore; IsScore(score))
        CreateEvent(contexts.backend())
            .AddUpdateBreakTheBoardData(score->CurrentScore, score->TotalScore, score->BenchmarkId, score->Status);
    if (const auto& score = events.UpdAchievementScore; IsScore(score))
        contexts.achievements().CreateEntity().AddAchievementsScoreProgress(score->CurrentScore, score->TotalScore,
                                                                            score->BenchmarkId, score->Status);
    // A TotalCount of zero is treated as no event. The data is replaced and not added, so a later
    // end takes the place of an earlier one.
    if (events.UpdBreakTheBoardFinish && events.UpdBreakTheBoardFinish->TotalCount) {
        logger.Info("UpdateBreakTheBoardPromotionEnd");
        contexts.breakTheBoard().ReplaceUpdateBtbPromotionEndData(events.UpdBreakTheBoardFinish);
    }
    if (events.BlackjackTen) {
        logger.Info("UpdateBlackjackTenParameter {0}", true);
        gameInfo.isPlayerGotTenBj(true);
    }
    // A config without an Id is ignored, and nothing is logged about it.
    if (events.UpdAdsConfig && events.UpdAdsConfig->Id) {
        logger.Info("UpdateAdsConfig {0}", events.UpdAdsConfig->Id);
        CreateEvent(contexts.backend()).AddAdsConfig(events.UpdAdsConfig);
    }
}

}  // namespace game
