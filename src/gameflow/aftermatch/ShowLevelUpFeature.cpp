/*
 * Opens a popup for a reached level, the lowest first, from entities that wait in the game flow
 * context. Closing the popup destroys the entities of its level; that removal triggers
 * ShowLowestLevel again, so the next level follows until none is left. Changes of the game state
 * or the match run the same check.
 */
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"
#include "match/Turns.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"

namespace game {

static void ShowLowestLevel(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    // Levels reached during a started match aren't lost: their entities stay, and a later change
    // of state or match tries again.
    const bool isPlaying = IsIn(contexts.gameFlow(), GameState::Gameplay) && MatchIs(gameplay, MatchStatus::Started);
    if (isPlaying || IsIn(contexts.gameFlow(), GameState::Preloader)) return;
    const GameFlowEntity* lowest = nullptr;
    // With levels 7, 5 and 6 waiting, 5 is chosen.
    for (const GameFlowEntity& entity : contexts.gameFlow().GetGroup(GameFlowMatcher::ShowLevelUp()).entities())
        if (!lowest || entity.showLevelUp().Level < lowest->showLevelUp().Level) lowest = &entity;
    if (!lowest) return;
    PopupEntity* popup = OpenPopup(contexts.popup(), MatchPopup::LevelUp);
    // If no popup could be opened, the entity is left as it is and keeps waiting.
    if (popup) popup->AddLevelUpPopup(lowest->showLevelUp().Level, lowest->showLevelUp().Bonus);
}

/// Celebrates each level that the player has reached, one after the other, once the match is over.
void ShowLevelUpFeature(ecs::Feature& levels, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    levels.On("RemoveShowLevelUpOnPopupCloseSystem", contexts.popup(), {PopupMatcher::PopupRequest()},
              [&](const PopupEntity& popup) {
                  if (!popup.hasLevelUpPopup() || popup.popupRequest().Show) return;
                  // All entities of the level go, so a level that was added twice isn't celebrated
                  // twice.
                  for (GameFlowEntity& entity : gameFlow.GetGroup(GameFlowMatcher::ShowLevelUp()).entities())
                      if (entity.showLevelUp().Level == popup.levelUpPopup().Level) entity.Destroy();
              });
    levels.On("ShowLevelUpSystem", gameFlow,
              {AddedOrRemoved(GameFlowMatcher::ShowLevelUp()), GameFlowMatcher::GameState()},
              [&] { ShowLowestLevel(contexts); });
    levels.On("ShowLevelUpSystem", contexts.gameplay(), {GameplayMatcher::Match()}, [&] { ShowLowestLevel(contexts); });
    OnPopupOpened(levels, "PlayLevelUpSoundSystem", contexts, {MatchPopup::LevelUp},
                  [&] { contexts.dI().soundManager()->PlayOnce(SoundsEnum::LevelUpPopup, SoundGroup::SoundEffect); });
}

}  // namespace game
