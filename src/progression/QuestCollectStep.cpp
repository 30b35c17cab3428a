#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Quests.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Quests.h"
#include "popups/PopupRequests.h"

namespace game {

static bool IsQuestDone(GameInfoContext& gameInfo) {
    return std::ranges::any_of(gameInfo.GetGroup(GameInfoMatcher::QuestInfo()).entities(),
                               [](const GameInfoEntity& entity) { return IsReadyToCollect(entity.questInfo()); });
}

static bool IsTimedQuestDone(QuestsContext& quests) {
    return std::ranges::any_of(
        quests.GetGroup(QuestsMatcher::QuestCardState()).entities(),
        [](const QuestsEntity& card) { return card.questCardState().Value == QuestCardState::ReadyToCollect; });
}

/// There are either classic quests or those of the day and the week.
static FeaturedStepStart ShowDoneQuests(Contexts& contexts) {
    const bool areTimed = IsTimedQuestsFeatureOn(contexts.gameInfo());
    if (areTimed ? !IsTimedQuestDone(contexts.quests())
                 : !IsQuestsFeatureOn(contexts.gameInfo()) || !IsQuestDone(contexts.gameInfo()))
        return FeaturedStepStart::NothingToShow;
    OpenPopup(contexts.popup(), areTimed ? PopupAlias::TimedQuestsCollectPopup : PopupAlias::QuestsCollectPopup);
    return FeaturedStepStart::Shown;
}

static const FeaturedStep questCollect({.Alias = FeaturedQueueStepAlias::QuestCollect,
                                        .Show = ShowDoneQuests,
                                        .EndsWhenAskedToClose = {PopupAlias::TimedQuestsCollectPopup},
                                        .EndsWhenGone = {PopupAlias::QuestsCollectPopup}});

}  // namespace game
