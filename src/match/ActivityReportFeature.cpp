#include "app/Features.h"
#include "backend/hubs/SignalrManager.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "gameinfo/PlayerInfos.h"

namespace game {

static PlayerStatusMessage StatusOf(const InputEntity& event) {
    if (!event.hasApplicationPause()) return PlayerStatusMessage::Closed;
    return event.applicationPause().Value ? PlayerStatusMessage::Background : PlayerStatusMessage::Foreground;
}

/// Tells the server when the player looks away, comes back or closes the game.
void ActivityReportFeature(ecs::Feature& activity, Contexts& contexts) {
    activity.On("ReportAppQuitOrSwitchToFromBackgroundSystem", contexts.input(),
                {InputMatcher::ApplicationPause(), InputMatcher::ApplicationQuit()}, [&](const InputEntity& event) {
                    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
                    if (!player || !contexts.gameInfo().isSrGameplayConnect()) return;
                    contexts.dI().signalRManager()->gameplayHub.PlayerActivityStatus(player->playerInfo().Id,
                                                                                     StatusOf(event));
                });
}

}  // namespace game
