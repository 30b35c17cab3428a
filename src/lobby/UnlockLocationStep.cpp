/*
 * Offers the popup for an unlocked board as one step of the featured queue. The step doesn't open
 * the popup itself: it raises a flag on the game flow and answers NotYet, and a call that finds
 * the popup showing or pending answers Shown.
 */
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/LevelInfos.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"

namespace game {

static bool HasIcon(GameResourcesContext& resources, const std::string& levelIndex) {
    for (const GameResourcesEntity& entity : resources.GetGroup(GameResourcesMatcher::LevelIconResource()).entities())
        if (entity.levelIconResource().LevelIndex == levelIndex) return true;
    return false;
}

static bool CanBeShown(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    const auto unlocked = gameFlow.GetGroup(GameFlowMatcher::BoardUnlocked()).entities();
    // The test for an empty group must come before the last element is taken below, as the size
    // minus one would have no valid place.
    if (unlocked.size() == 0 || gameFlow.hasStartLevel() || gameFlow.isQuestUnlockedEvent() ||
        IsPlayerAsked(contexts.popup()))
        return false;
    // Only the last entity counts: of three unlocked boards, the one at position 2.
    const std::string& index = unlocked[unlocked.size() - 1].boardUnlocked().Index;
    return GetLevelInfo(contexts.gameInfo(), index) && HasIcon(contexts.gameResources(), index);
}

/// The lobby opens the popup in the next frame, unless another one is faster.
static FeaturedStepStart ShowUnlockedLocation(Contexts& contexts) {
    // Asked before CanBeShown, so a popup already on its way counts as shown whatever the other
    // conditions say.
    if (IsShowingNowOrPending(contexts.popup(), LobbyPopup::LevelUnlocked)) return FeaturedStepStart::Shown;
    if (!CanBeShown(contexts)) return FeaturedStepStart::NothingToShow;
    contexts.gameFlow().isTryShowBoardUnlockPopup(true);
    return FeaturedStepStart::NotYet;
}

static const FeaturedStep unlockLocation({.Alias = FeaturedQueueStepAlias::UnlockLocation,
                                          .Show = ShowUnlockedLocation,
                                          .EndsWhenAskedToClose = {LobbyPopup::LevelUnlocked}});

}  // namespace game
