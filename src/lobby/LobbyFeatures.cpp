/*
 * Puts together the systems of the lobby. For each board's level info it creates a loader entity
 * with the addresses of its icon and badge. Another system hides the experience tooltip when the
 * player touches something else, and the rules for unlocking, focus and mega bonus are added
 * around it.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Input.h"
#include "gameinfo/FeatureSwitches.h"
#include "views/TopBarPanelView.h"

namespace game {

/// The experience bar turns the tooltip on and off itself, and so does the portrait, unless it opens the profile.
static bool IsTooltipSwitch(GameInfoContext& gameInfo, int element) {
    // These elements are left out of the hiding below, which would otherwise work against their
    // own switching.
    return element == ViewsLookup::TopBarPanelView::XPBar ||
           (element == ViewsLookup::TopBarPanelView::AvatarButton && !IsPlayerStatsInLobbyFeatureOn(gameInfo));
}

static void HideXpTooltip(GameFlowContext& gameFlow) {
    // Replacing only a visible state spares the component a change on every touch elsewhere.
    if (gameFlow.hasLobbyXPTooltipShowed() && gameFlow.lobbyXPTooltipShowed().Visible)
        gameFlow.ReplaceLobbyXPTooltipShowed(false);
}

FeatureRules BoardUnlockFeature, BoardFocusFeature, MegaBonusFeature;

/// What the lobby's screen shows, and which board it puts before the player.
void LobbyFeatures(ecs::Feature& lobby, Contexts& contexts) {
    lobby.On("LoadLevelIconsSystem", contexts.gameInfo(), {GameInfoMatcher::LevelInfo()},
             [&](const GameInfoEntity& board) {
                 const LevelInfoComponent& info = board.levelInfo();
                 contexts.gameResources().CreateEntity().AddBoardLoader(info.Index, info.IconUrl, info.SpecialBageUrl);
             });
    AddFeatures(lobby, contexts, {BoardUnlockFeature, BoardFocusFeature});
    lobby.On("HandleXpTooltipMissClickSystem", contexts.input(), {InputMatcher::MouseUp(), InputMatcher::InputEvent()},
             [&](const InputEntity& input) {
                 // A mouse-up counts as beside when it's outside the top bar. One inside it says
                 // nothing yet: the input event then tells which element was used, and all but the
                 // tooltip's own switches hide it. Input events of other views are passed over
                 // here.
                 const bool isBeside = input.hasMouseUp()
                                           ? input.mouseUp().TouchedView != ViewsLookup::TopBarPanelViewName
                                           : input.inputEvent().ViewAlias == ViewsLookup::TopBarPanelViewName &&
                                                 !IsTooltipSwitch(contexts.gameInfo(), input.inputEvent().ElementAlias);
                 if (isBeside) HideXpTooltip(contexts.gameFlow());
             });
    AddFeatures(lobby, contexts, {MegaBonusFeature});
}

}  // namespace game
