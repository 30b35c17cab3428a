/*
 * Declares the rows for the avatar, the settings button and the profile popup of the lobby, and
 * reports the lobby itself when that state is entered during app launch.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "gameflow/OnGameState.h"
#include "popups/MatchPopup.h"
#include "views/PlayerProfilePopupView.h"
#include "views/TopBarPanelView.h"

namespace game {

// Reads the game state without a check, so it must be set before the settings button can be
// clicked.
static BIAttributes DescribeState(Contexts& contexts) { return {{"state", contexts.gameFlow().gameState().State}}; }

/// The lobby and its top bar.
void LobbyBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(events, contexts, "user_avatar_lobby",
              {{Clicked(TopBarPanelViewName, TopBarPanelView::AvatarButton), "click"}});
    AddEvents(events, contexts, "settings_button",
              {{Clicked(TopBarPanelViewName, TopBarPanelView::SettingsButton), "click", "", DescribeState}});
    // The close button has its own "click" row, apart from the "close" row for the popup closing.
    AddEvents(events, contexts, "user_profile_lobby",
              {
                  {Opened(MatchPopup::PlayerProfile), "show"},
                  {Clicked(PlayerProfilePopupViewName, PlayerProfilePopupView::CloseButton), "click", "close"},
                  {Closed(MatchPopup::PlayerProfile), "close"},
              });
    OnGameState(events, "SendBILobbyShownFirstTimePerSessionSystem", contexts, GameState::Lobby, [&] {
        // Once the launch is over, later returns to the lobby send nothing.
        if (contexts.gameFlow().isAppLaunchInProgress()) ReportEvent(contexts.bI(), "lobby", "show");
    });
}

}  // namespace game
