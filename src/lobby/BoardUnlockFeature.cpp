/*
 * Turns waiting BoardUnlocked entities into one popup in the lobby. Those entities are the whole
 * queue: while they exist, a board still waits to be announced. Two handlers raise the
 * isTryShowBoardUnlockPopup flag when the lobby is quiet, and a third lowers it and calls
 * AnnounceNewest, which destroys the queue only once the popup has opened. Two more handlers thin
 * out the queue, for boards that have left the list and for boards being played.
 */
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"
#include "gameinfo/LevelInfos.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "util/Logger.h"

namespace game {

static ecs::GroupOf<GameFlowEntity> UnlockedBoards(Contexts& contexts) {
    return contexts.gameFlow().GetGroup(GameFlowMatcher::BoardUnlocked());
}

// The result points into the entity's own component, so use it at once and don't keep it. Null
// means that no icon is stored for this index.
static const LevelIconResourceComponent* FindIcon(Contexts& contexts, const std::string& index) {
    for (const GameResourcesEntity& entity :
         contexts.gameResources().GetGroup(GameResourcesMatcher::LevelIconResource()).entities())
        if (entity.levelIconResource().LevelIndex == index) return &entity.levelIconResource();
    return nullptr;
}

static bool Announce(Contexts& contexts, const BoardUnlockedComponent& unlocked) {
    Log().Debug("Board Unlocked index '{0}'", unlocked.Index);
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), unlocked.Index);
    const LevelIconResourceComponent* icon = FindIcon(contexts, unlocked.Index);
    // The popup needs both. A missing board is the one logged, even if the icon is missing too.
    if (!board || !icon) {
        Log().Error(board ? "Icon is null" : "Info is null");
        return false;
    }
    PopupEntity* popup = OpenPopup(contexts.popup(), LobbyPopup::LevelUnlocked);
    // False leaves the BoardUnlocked entities alone, so a later trigger can try again.
    if (!popup) return false;
    popup->Put(board->levelInfo());
    popup->Put(*icon);
    popup->Put(unlocked);
    return true;
}

/// Only the newest is announced, after the level that has opened it.
static void AnnounceNewest(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    const auto unlocked = UnlockedBoards(contexts).entities();
    // Announce must stay last in this chain, because it opens the popup and may do so only when
    // nothing else forbids it. The size check comes first, as size() - 1 has no valid element in
    // an empty list.
    if (unlocked.size() == 0 || gameFlow.isQuestUnlockedEvent() || !IsIn(gameFlow, GameState::Lobby) ||
        gameFlow.GetGroup(GameFlowMatcher::ShowLevelUp()).count() > 0 || IsPlayerAsked(contexts.popup()) ||
        !Announce(contexts, unlocked[unlocked.size() - 1].boardUnlocked()))
        return;
    // With three boards waiting, the third is announced and all three are destroyed, so the older
    // two never get a popup.
    for (GameFlowEntity& board : unlocked) board.Destroy();
}

/// Tells the player, back in the lobby, that a board has opened.
void BoardUnlockFeature(ecs::Feature& unlock, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    // Boards that have gone from the list can't be announced.
    unlock.On("CleanupBoardUnlockedForMissingLevelInfosSystem", contexts.gameInfo(), {GameInfoMatcher::LevelInfo()},
              [&] {
                  for (GameFlowEntity& unlocked : UnlockedBoards(contexts).entities())
                      if (!GetLevelInfo(contexts.gameInfo(), unlocked.boardUnlocked().Index)) unlocked.Destroy();
              });
    // Whoever has found it without being told needs no news of it.
    unlock.On("ForgetUnlockOfPlayedBoardSystem", contexts.gameplay(), {GameplayMatcher::LevelInfo()},
              [&](const GameplayEntity& match) {
                  for (GameFlowEntity& unlocked : UnlockedBoards(contexts).entities())
                      if (unlocked.boardUnlocked().Index == match.levelInfo().Index) unlocked.Destroy();
              });
    // Shared by the two triggers below. It only raises flags; AnnounceNewest makes its own,
    // stricter checks.
    const auto tryShow = [&] {
        if (!IsLobbyQuiet(gameFlow) || UnlockedBoards(contexts).count() == 0) return;
        gameFlow.isTryShowBoardUnlockPopup(true);
        contexts.gameInfo().isUpdateLevelInfos(true);
    };
    unlock.On("ShowLevelUnlockedAfterPopupClosedSystem", contexts.cleanup(), {CleanupMatcher::UiPopupPlayAnimation()},
              tryShow);
    // Nothing else may have been shown on the way home.
    unlock.On("ShowLevelUnlockedBackInLobbySystem", gameFlow, {ecs::Removed(GameFlowMatcher::BackToLobbyInProgress())},
              tryShow);
    unlock.On("ShowLevelUnlockedPopupSystem", gameFlow, {GameFlowMatcher::TryShowBoardUnlockPopup()}, [&] {
        // Lowered whatever comes of the attempt, so after a failed one a trigger has to raise it
        // again.
        gameFlow.isTryShowBoardUnlockPopup(false);
        AnnounceNewest(contexts);
    });
    OnPopupOpened(unlock, "PlayLevelUnlockedSoundSystem", contexts, {LobbyPopup::LevelUnlocked}, [&] {
        contexts.dI().soundManager()->PlayOnce(SoundsEnum::LevelUnlockedPopup, SoundGroup::SoundEffect);
    });
}

}  // namespace game
