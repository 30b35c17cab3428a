#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "ecs/Systems.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"

namespace game {

static MiniGamesEnum FirstGame(GameInfoContext& gameInfo) {
    if (IsBlackjackMinigameFeatureOn(gameInfo)) return MiniGamesEnum::BlackJack;
    if (IsHolMinigameFeatureOn(gameInfo)) return MiniGamesEnum::HighOrLow;
    if (IsRouletteMinigameFeatureOn(gameInfo)) return MiniGamesEnum::MiniRoulette;
    return IsSlotsMinigameFeatureOn(gameInfo) ? MiniGamesEnum::Slots : MiniGamesEnum::None;
}

/// Opens the mini-games on the one that was chosen, or tells from which level on they are open.
void OpenMiniGamesPopupFeature(ecs::Feature& opening, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    GameInfoContext& gameInfo = contexts.gameInfo();

    opening.On("OpenMiniGamesPopupSystem", gameFlow, {GameFlowMatcher::OpenMiniGamesPopup()}, [&] {
        gameFlow.isOpenMiniGamesPopup(false);
        if (!gameInfo.isMiniGamesFeatureEnabled()) return;
        if (!gameInfo.isMiniGamesUnlocked()) {
            OpenPopup(contexts.popup(), MinigamesPopup::MinigamesUnlock);
        } else if (OpenPopup(contexts.popup(), MinigamesPopup::MiniGames)) {
            // Told anew: the game prepares itself for whoever comes.
            gameFlow.ReplaceSwitchMiniGame(gameFlow.hasSwitchMiniGame() ? gameFlow.switchMiniGame().MiniGame
                                                                        : FirstGame(gameInfo));
        }
    });
}

}  // namespace game
