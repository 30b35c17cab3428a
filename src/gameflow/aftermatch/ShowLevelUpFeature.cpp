#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"

namespace game {

/// At the end of a match it lies above the result.
static std::optional<PopupLayer> LayerOfLevelUp(GameplayContext& gameplay) {
    if (gameplay.hasMatch() && gameplay.match().Status != MatchStatus::Started) return PopupLayer::Generic;
    return {};
}

static void ShowLowestLevel(Contexts& contexts) {
    // It waits until the player has arrived.
    if (IsIn(contexts.gameFlow(), GameState::Preloader)) return;
    const GameFlowEntity* lowest = nullptr;
    for (const GameFlowEntity& entity : contexts.gameFlow().GetGroup(GameFlowMatcher::ShowLevelUp()).entities())
        if (!lowest || entity.showLevelUp().Level < lowest->showLevelUp().Level) lowest = &entity;
    if (!lowest) return;
    PopupEntity* popup = OpenPopup(contexts.popup(), MatchPopup::LevelUp, {}, LayerOfLevelUp(contexts.gameplay()));
    if (popup) popup->AddLevelUpPopup(lowest->showLevelUp().Level, lowest->showLevelUp().Bonus);
}

/// Celebrates each level that the player has reached, one after the other.
void ShowLevelUpFeature(ecs::Feature& levels, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    levels.On("RemoveShowLevelUpOnPopupCloseSystem", contexts.popup(), {PopupMatcher::PopupRequest()},
              [&](const PopupEntity& popup) {
                  if (!popup.hasLevelUpPopup() || popup.popupRequest().Show) return;
                  for (GameFlowEntity& entity : gameFlow.GetGroup(GameFlowMatcher::ShowLevelUp()).entities())
                      if (entity.showLevelUp().Level == popup.levelUpPopup().Level) entity.Destroy();
              });
    levels.On("ShowLevelUpSystem", gameFlow,
              {AddedOrRemoved(GameFlowMatcher::ShowLevelUp()), GameFlowMatcher::GameState()},
              [&] { ShowLowestLevel(contexts); });
    OnPopupOpened(levels, "PlayLevelUpSoundSystem", contexts, {MatchPopup::LevelUp},
                  [&] { contexts.dI().soundManager()->PlayOnce(SoundsEnum::LevelUpPopup, SoundGroup::SoundEffect); });
}

}  // namespace game
