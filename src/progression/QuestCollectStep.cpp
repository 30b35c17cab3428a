/*
 * Defines the step of the featured queue that offers finished quests for collecting.
 * ShowDoneQuests looks at either the timed or the classic quests, opens the matching popup if one
 * is ready, and returns what it found. Timed quests can also answer NotYet, when the progress is
 * full but the card's state lags behind.
 */
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Quests.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Quests.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"

namespace game {

static bool IsQuestDone(GameInfoContext& gameInfo) {
    return std::ranges::any_of(gameInfo.GetGroup(GameInfoMatcher::QuestInfo()).entities(),
                               [](const GameInfoEntity& entity) { return IsReadyToCollect(entity.questInfo()); });
}

/// The last match may have finished a quest of which the server hasn't said yet that it can be collected.
static FeaturedStepStart FindTimedQuest(QuestsContext& quests) {
    auto found = FeaturedStepStart::NothingToShow;
    for (const QuestsEntity& card : quests.GetGroup(QuestsMatcher::Card()).entities()) {
        const QuestCardState state = card.questCardState().Value;
        if (state == QuestCardState::ReadyToCollect) return FeaturedStepStart::Shown;
        // Only remembered, as a later card may be ready already. An active card at 5 of 5 alone
        // gives NotYet; followed by one in ReadyToCollect, the result is Shown.
        if (state == QuestCardState::Active && card.progress().Value >= card.card().ProgressCap)
            found = FeaturedStepStart::NotYet;
    }
    return found;
}

static FeaturedStepStart FindQuest(GameInfoContext& gameInfo) {
    return IsQuestsFeatureOn(gameInfo) && IsQuestDone(gameInfo) ? FeaturedStepStart::Shown
                                                                : FeaturedStepStart::NothingToShow;
}

/// There are either classic quests or those of the day and the week.
static FeaturedStepStart ShowDoneQuests(Contexts& contexts) {
    const bool areTimed = IsTimedQuestsFeatureOn(contexts.gameInfo());
    const FeaturedStepStart found = areTimed ? FindTimedQuest(contexts.quests()) : FindQuest(contexts.gameInfo());
    // NotYet opens nothing and is just passed on to the caller.
    if (found == FeaturedStepStart::Shown)
        OpenPopup(contexts.popup(),
                  areTimed ? ProgressionPopup::TimedQuestsCollectPopup : ProgressionPopup::QuestsCollectPopup);
    return found;
}

// The timed popup ends the step as soon as it is asked to close, the classic one when it has gone.
// A further popup opened by ShowDoneQuests would need its place in one of these lists.
static const FeaturedStep questCollect({.Alias = FeaturedQueueStepAlias::QuestCollect,
                                        .Show = ShowDoneQuests,
                                        .EndsWhenAskedToClose = {ProgressionPopup::TimedQuestsCollectPopup},
                                        .EndsWhenGone = {ProgressionPopup::QuestsCollectPopup}});

}  // namespace game
