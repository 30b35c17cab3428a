/*
 * Handles the time between the unlocking of the quests and the moment the player goes on. The flag
 * isQuestUnlockedEvent in the game flow carries it: raising it opens the quests in the config, and
 * while it is up the quests popup can be opened either after a level-up in the lobby or as a
 * featured step. Entering Gameplay takes the flag down and closes the popup.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "gameflow/OnGameState.h"
#include "gameflow/featured/FeaturedStep.h"
#include "popups/EconomyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "progression/quests/ClassicQuests.h"

namespace game {

/// The player has reached the level, or has bought the quests. Who is in the lobby is shown the open board.
void QuestUnlockFeature(ecs::Feature& unlock, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    GameFlowContext& gameFlow = contexts.gameFlow();
    PopupContext& popups = contexts.popup();

    unlock.On("UnlockQuestSystem", gameFlow, {GameFlowMatcher::QuestUnlockedEvent()}, [&] {
        // The level is passed on unchanged; without a config there is nothing to replace.
        if (gameInfo.hasQuestsConfig()) gameInfo.ReplaceQuestsConfig(true, gameInfo.questsConfig().UnlockLevel);
    });
    unlock.On("ShowQuestUnlockedPopupAfterLevelUpSystem", popups, {PopupMatcher::PopupRequest()},
              [&](const PopupEntity& popup) {
                  const auto& [alias, show] = popup.popupRequest();
                  // A request with show off means that the level-up popup is going. The board then
                  // opens, unless the spin wheel is up.
                  if (alias == MatchPopup::LevelUp && !show && gameFlow.isQuestUnlockedEvent() &&
                      IsIn(gameFlow, GameState::Lobby) && !IsShowingNow(popups, EconomyPopup::SpinWheel))
                      OpenPopup(popups, ProgressionPopup::QuestsPopup);
              });
    // Who plays on finds the quests later.
    OnGameState(unlock, "UnlockQuestSilentWhenMoveToGameplaySystem", contexts, GameState::Gameplay, [&] {
        if (!gameFlow.isQuestUnlockedEvent()) return;
        gameFlow.isQuestUnlockedEvent(false);
        // False: going into a match doesn't count as having seen the quests.
        UpdateQuests(contexts, false);
        ClosePopup(popups, ProgressionPopup::QuestsPopup);
    });
}

static FeaturedStepStart ShowUnlockedQuests(Contexts& contexts) {
    if (!contexts.gameFlow().isQuestUnlockedEvent()) return FeaturedStepStart::NothingToShow;
    OpenPopup(contexts.popup(), ProgressionPopup::QuestsPopup);
    return FeaturedStepStart::Shown;
}

static const FeaturedStep questUnlocked({.Alias = FeaturedQueueStepAlias::QuestUnlocked,
                                         .Show = ShowUnlockedQuests,
                                         .EndsWhenGone = {ProgressionPopup::QuestsPopup}});

}  // namespace game
