#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

/// Tells again on each screen that the session has ended: the change may have closed the popup.
void SessionExpiredRethrowFeature(ecs::Feature& session, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    session.On("SessionExpiredRethrowOnGameStateChangedSystem", gameFlow, {GameFlowMatcher::GameState()}, [&] {
        if (!gameFlow.hasSessionExpired() || IsIn(gameFlow, GameState::ExitGame)) return;
        Log().Warning("RethrowSessionExpired");
        gameFlow.ReplaceSessionExpired(gameFlow.sessionExpired().ExpirationType);
    });
}

/// Leaves the player nothing but the popup that starts the game anew.
void SessionExpiredFeature(ecs::Feature& session, Contexts& contexts) {
    session.On("HandleSessionExpiredSystem", contexts.gameFlow(), {GameFlowMatcher::SessionExpired()}, [&] {
        if (IsShowingNowOrPending(contexts.popup(), PlatformPopup::SessionExpired)) return;
        Log().Debug("Execute()");
        KillAllPopups(contexts.popup());
        OpenPopup(contexts.popup(), PlatformPopup::SessionExpired);
    });
}

/// Asks the player where to go on when the account is in use elsewhere.
void SwitchSessionFeature(ecs::Feature& session, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    session.On("SwitchSessionEventSystem", gameFlow, {GameFlowMatcher::SwitchSessionEvent()}, [&] {
        gameFlow.isSwitchSessionEvent(false);
        if (OpenPopup(contexts.popup(), PlatformPopup::SwitchSessionPopup)) gameFlow.isBlockJsTopPanelButtons(true);
    });
}

}  // namespace game
