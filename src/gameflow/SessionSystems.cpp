/*
 * Turns session marks in the game flow into popups. While a session stays expired, a change of
 * game state writes SessionExpired again, and that write wakes the handler, which clears the
 * popups and opens the one for the expiry. A switch event takes a separate path to a popup of its
 * own.
 */
#include "gameflow/SessionSystems.h"

#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

SessionExpiredRethrowOnGameStateChangedSystem::SessionExpiredRethrowOnGameStateChangedSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _gameFlow(contexts.gameFlow()) {}

bool SessionExpiredRethrowOnGameStateChangedSystem::Filter(GameFlowEntity&) {
    return _gameFlow.hasSessionExpired() && IsNotIn(_gameFlow, GameState::ExitGame);
}

void SessionExpiredRethrowOnGameStateChangedSystem::Execute(const Entities&) {
    static const Logger logger(typeid(SessionExpiredRethrowOnGameStateChangedSystem));
    logger.Warning("RethrowSessionExpired");
    _gameFlow.ReplaceSessionExpired(_gameFlow.sessionExpired().ExpirationType);
}

HandleSessionExpiredSystem::HandleSessionExpiredSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::SessionExpired()}), _contexts(contexts) {}

// The check for a popup showing or pending matters on a rethrow: without it, Execute would kill
// the expiry popup that is already up and open it again.
bool HandleSessionExpiredSystem::Filter(GameFlowEntity& entity) {
    return entity.hasSessionExpired() && !IsShowingNowOrPending(_contexts.popup(), PopupAlias::SessionExpired);
}

void HandleSessionExpiredSystem::Execute(const Entities&) {
    static const Logger logger(typeid(HandleSessionExpiredSystem));
    logger.Debug("Execute()");
    KillAllPopups(_contexts.popup());
    OpenPopup(_contexts.popup(), PopupAlias::SessionExpired, *this);
}

SwitchSessionEventSystem::SwitchSessionEventSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::SwitchSessionEvent()}), _contexts(contexts) {}

bool SwitchSessionEventSystem::Filter(GameFlowEntity&) { return _contexts.gameFlow().isSwitchSessionEvent(); }

void SwitchSessionEventSystem::Execute(const Entities&) {
    // The flag comes down first, so that the next event can raise it afresh. The buttons are
    // blocked only if the popup was really opened.
    _contexts.gameFlow().isSwitchSessionEvent(false);
    if (OpenPopup(_contexts.popup(), PopupAlias::SwitchSessionPopup, *this))
        _contexts.gameFlow().isBlockJsTopPanelButtons(true);
}

}  // namespace game
