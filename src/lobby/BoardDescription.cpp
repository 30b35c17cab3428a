/*
 * Fills the popup that describes a board before a match and works out what such popups show. Once
 * the board has loaded, the start level in the game flow decides: either the input is unblocked,
 * or the popup is opened and given the pictures, the level info and any custom position as
 * components. ShowBoard later reads the pictures and the position back from the popup, so both
 * sides have to agree on these components.
 */
#include "lobby/BoardDescription.h"

#include <cmath>

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/private/BoardDescriptionPopupResources.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"
#include "gameflow/StartLevelFeature.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "match/Board.h"
#include "popups/PopupRequests.h"
#include "resources/LevelResources.h"
#include "util/Logger.h"

namespace game {

void ShowBoard(BoardView& view, const PopupEntity& popup) {
    if (const auto* pictures = popup.Find<BoardDescriptionPopupResourcesComponent>())
        view.SetSpriteResources({pictures->BoardSprite, pictures->WhiteCheckerSprite, pictures->BlackCheckerSprite,
                                 pictures->WhiteOutCheckerSprite, pictures->BlackOutCheckerSprite});
    // Without custom settings the usual starting position is shown, with nothing on the bar or
    // borne off.
    if (!popup.hasLevelInfoCustomSettings()) return view.Show({BoardState(StartBoard()).Points});
    const LevelInfoCustomSettingsComponent& custom = popup.levelInfoCustomSettings();
    view.Show({custom.Points, custom.OffWhitePoint, custom.OffBlackPoint, custom.BarWhitePoint, custom.BarBlackPoint});
}

/// Rounded up: at least one coin. With more digits than the percentage has, whole numbers would miss.
std::int64_t VaultGain(Contexts& contexts, const LevelInfoComponent& board, std::int64_t bet) {
    PlayerDataContext& player = contexts.playerData();
    if (!IsVaultOfCoinsFeatureOn(contexts.gameInfo()) || !player.hasVaultInfo()) return 0;
    const float percentage = player.vaultInfo().Percentage + board.ExtraVaultPercentage;
    // With 2.5 percent, 0.5 extra and a bet of 50 this is 1.5, so 2 coins. A bet of 0 still gives
    // 1, because the minimum applies after the rounding.
    return std::max<std::int64_t>(1, std::llround(std::ceil(percentage * static_cast<float>(bet) / 100)));
}

static BoardDescriptionPopupResourcesComponent PicturesOfBoard(GameResourcesContext& resources) {
    BoardDescriptionPopupResourcesComponent pictures;
    // If there are several board resources, the last one in the group wins.
    for (const GameResourcesEntity& board : resources.GetGroup(GameResourcesMatcher::BoardResources()).entities())
        pictures.BoardSprite = board.boardResources().Board;
    for (const GameResourcesEntity& entity : resources.GetGroup(GameResourcesMatcher::CheckersResources()).entities()) {
        const CheckersResourcesComponent& checkers = entity.checkersResources();
        // Whatever isn't White is taken for black. Checkers borne off are seen from the side,
        // hence the top sprite for white and the bottom one for black.
        const bool isWhite = checkers.CheckerColor == CheckerColor::White;
        (isWhite ? pictures.WhiteCheckerSprite : pictures.BlackCheckerSprite) = checkers.CheckerSprite;
        (isWhite ? pictures.WhiteOutCheckerSprite : pictures.BlackOutCheckerSprite) =
            isWhite ? checkers.CheckerTopSprite : checkers.CheckerBottomSprite;
    }
    return pictures;
}

// Needs a start level in the game flow, which needsDescription has checked before the call.
static void ShowDescription(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    const std::string levelKey = gameFlow.startLevel().LevelKey;
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), levelKey);
    if (!board) {
        Log().Warning("Execute: level info entity with id {0} is missing!", levelKey);
        // Without the board no popup will open, so the start is given up here: the blocker goes,
        // or the lobby would stay locked, and the start level goes with it.
        gameFlow.isOpenLocationInputBlocker(false);
        return gameFlow.RemoveStartLevel();
    }
    const PopupAlias alias = GetPregamePopupAlias(contexts);
    PopupEntity* popup = OpenPopup(contexts.popup(), alias);
    if (!popup) popup = GetPopupEntity(contexts.popup(), alias);
    popup->Put(PicturesOfBoard(contexts.gameResources()));
    popup->Put(board->levelInfo());
    // Put only if the board has them, since their mere presence makes ShowBoard leave the starting
    // position and the view show its panel for custom positions.
    if (board->hasLevelInfoCustomSettings()) popup->Put(board->levelInfoCustomSettings());
    if (IsIn(gameFlow, GameState::Challenge)) popup->ReplaceDescriptionPopupBoardPosition(true, 0, true);
}

/// Shows the card of the chosen board when the board has been loaded.
void OnGameplayLoadResourcesFeature(ecs::Feature& board, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // Evaluated when a board has loaded, not while the feature is set up. Both handlers keep a
    // copy, as they outlive this function.
    const auto needsDescription = [&] {
        return gameFlow.hasStartLevel() && gameFlow.startLevel().NeedBoardDescriptionPopup;
    };

    OnBoardLoaded(board, "UnlockLocationInputSystem", contexts, [&gameFlow, needsDescription] {
        if (!needsDescription()) gameFlow.isOpenLocationInputBlocker(false);
    });
    // The counterpart of the handler above: here the input stays blocked while the popup opens,
    // and ShowDescription lifts the blocker itself only when the board is missing.
    OnBoardLoaded(board, "OpenBoardDescriptionPopupSystem", contexts, [&contexts, needsDescription] {
        if (needsDescription()) ShowDescription(contexts);
    });
}

}  // namespace game
