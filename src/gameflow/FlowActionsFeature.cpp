/*
 * Turns actions set on the game flow into what the player sees: a level, a popup, the coin store
 * or another game state. An action is a request for one time, so each rule here clears the one it
 * serves, and the same button can ask again. Where an action carries data, the rule reads it
 * before the removal.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "economy/store/CoinStoreClickSource.h"
#include "economy/store/OpenCoinsStore.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"

namespace game {

static void GoToSpecialBoardsFeature(ecs::Feature& action, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();

    action.On("GoToSpecialBoardsActionSystem", contexts.gameFlow(), {GameFlowMatcher::GoToSpecialBoardsAction()}, [&] {
        // Replacing the component sets its fields anew, so the highlighted board is carried over;
        // without a lobby board it is empty.
        const std::string highlighted = gameInfo.hasLobbyBoard() ? gameInfo.lobbyBoard().HighlightBoardId : "";
        gameInfo.ReplaceLobbyBoard(LobbyBoardsType::SpecialBoards, highlighted, true);
        contexts.gameFlow().isGoToSpecialBoardsAction(false);
    });
}

static void PlayFeature(ecs::Feature& action, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    action.On("PlayBoardActionSystem", gameFlow, {GameFlowMatcher::PlayBoardAction()}, [&] {
        // A copy, because the component is removed before its fields are used.
        const PlayBoardActionComponent board = gameFlow.playBoardAction();
        gameFlow.RemovePlayBoardAction();
        // The id is looked up as text, 12 as "12", and the level starts with the Index found
        // there. An unknown id starts nothing, though the action is used up.
        if (const GameInfoEntity* known = GetLevelInfo(contexts.gameInfo(), std::to_string(board.Id)))
            gameFlow.Put(StartLevelComponent{.LevelKey = known->levelInfo().Index,
                                             .NeedBoardDescriptionPopup = board.NeedBoardDescriptionPopup,
                                             .CouponId = board.CouponId,
                                             .IsAchievements = known->levelInfo().IsAchievements});
    });
    action.On("PlayMiniGameActionSystem", gameFlow, {GameFlowMatcher::PlayMiniGameAction()}, [&] {
        const MiniGamesEnum miniGame = gameFlow.playMiniGameAction().MiniGame;
        gameFlow.RemovePlayMiniGameAction();
        gameFlow.ReplaceSwitchMiniGame(miniGame);
        gameFlow.isOpenMiniGamesPopup(true);
    });
    action.On("OpenBuyPanelActionSystem", gameFlow, {GameFlowMatcher::OpenBuyPanelAction()}, [&] {
        gameFlow.isOpenBuyPanelAction(false);
        OpenCoinsStore(contexts, CoinStoreClickSource::Announcement);
    });
}

/// The popups open on what there is to do, not on their help.
static void OpenQuestsAndVaultFeature(ecs::Feature& action, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    action.On("OpenQuestActionSystem", gameFlow, {GameFlowMatcher::GoToQuestsAction()}, [&] {
        gameFlow.isGoToQuestsAction(false);
        if (IsTimedQuestsFeatureOn(contexts.gameInfo())) {
            // Setting the state again could rouse the rules that follow it, so a player who is
            // already there is left alone.
            if (IsNotIn(gameFlow, GameState::TimedQuests)) gameFlow.ReplaceGameState(GameState::TimedQuests);
        } else if (OpenPopup(contexts.popup(), ProgressionPopup::QuestsPopup)) {
            // The flag changes only if the popup could open; otherwise it keeps its value.
            gameFlow.isQuestInfoIsShown(false);
        }
    });
    action.On("OpenVaultActionSystem", gameFlow, {GameFlowMatcher::OpenVaultAction()}, [&] {
        gameFlow.isOpenVaultAction(false);
        OpenPopup(contexts.popup(), EconomyPopup::VaultPopup);
    });
}

// FeatureRules is a function type, so this declares two functions for the list below without
// defining them.
FeatureRules OpenAnnouncementActionFeature, OpenSpecialSaleActionFeature;

/// Takes the player where a button leads, from wherever that is: whoever wants it sets one of the actions.
void FlowActionsFeature(ecs::Feature& features, Contexts& contexts) {
    AddFeatures(features, contexts,
                {GoToSpecialBoardsFeature, OpenAnnouncementActionFeature, PlayFeature, OpenSpecialSaleActionFeature,
                 OpenQuestsAndVaultFeature});
}

}  // namespace game
