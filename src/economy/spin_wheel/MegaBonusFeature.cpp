/*
 * Keeps the stage of the free bonus and the time until it can be taken. A raised InvalidateNeeded
 * flag becomes a request for the stage; the answer sets CurrentBonus, which restarts the timer,
 * and the end of the timer marks the bonus ready. The answer to a collection raises the flag
 * again, which closes the circle. A server message can set CurrentBonus as well, without a
 * request.
 */
#include "app/Features.h"
#include "app/Timers.h"
#include "backend/http/RequestBase.h"
#include "backend/hubs/OnMessage.h"
#include "backend/records/MegaBonusData.h"
#include "backend/records/MegaBonusUpdate.h"
#include "backend/requests/GetMegaBonusStage.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/MegaBonus.h"
#include "contexts/Timers.h"
#include "contexts/WebService.h"
#include "gameflow/GameStates.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/WalletHolds.h"
#include "util/Logger.h"

namespace game {

/// Free coins, again and again after a while. The server says how long it takes.
void MegaBonusFeature(ecs::Feature& feature, Contexts& contexts) {
    MegaBonusContext& bonus = contexts.megaBonus();
    WebServiceContext& service = contexts.webService();
    TimersContext& timers = contexts.timers();

    // Not before: the first answers to the player carry news that the game must be ready for.
    OnConfig(feature, "MegaBonusInitSystem", contexts, [&](const ConfigSignature&) { bonus.isInvalidateNeeded(true); });
    // Whoever comes back to the lobby or to the server gets what was lost on the way.
    feature.On("RefreshMissingMegaBonusSystem", contexts.gameResources(), {GameResourcesMatcher::RefreshAssets()}, [&] {
        // Counts requests of every kind, not just those for the bonus.
        const bool isAsked = service.GetGroup(WebServiceMatcher::Request()).count() > 0;
        // Asks again if no stage has come yet, or if the bonus was collected and the next stage is
        // still missing.
        if (contexts.gameInfo().hasConfig() && !isAsked && (!bonus.hasCurrentBonus() || bonus.isCollected()))
            bonus.isInvalidateNeeded(true);
    });
    feature.On("MegaBonusCollectSystem", service, {WebServiceMatcher::MegaBonusCollectResponse()},
               [&](WebServiceEntity& answer) {
                   // Raised after a failure too, so that the stage comes from the server again;
                   // isCollected then stays as it was.
                   bonus.isInvalidateNeeded(true);
                   if (answer.megaBonusCollectResponse().Success)
                       bonus.isCollected(true);
                   else
                       Log().Warning("Error during collecting MegaBonus, server returned unsuccessful result");
                   // Elsewhere no coins fly.
                   if (IsNotIn(contexts.gameFlow(), GameState::Lobby))
                       ReleaseWallet(contexts.gameInfo(), WalletHolder::MegaBonus);
                   answer.Destroy();
               });
    feature.On("MegaBonusInvalidateSystem", bonus, {MegaBonusMatcher::InvalidateNeeded()}, [&] {
        // Lowered before the request is made, so that it can be raised again for the next one.
        bonus.isInvalidateNeeded(false);
        service.CreateEntity().AddRequest(std::make_shared<Request<GetMegaBonusStage>>(GetMegaBonusStage()));
    });
    feature.On("MegaBonusUpdateSystem", service, {WebServiceMatcher::MegaBonusResponse()},
               [&](WebServiceEntity& answer) {
                   const MegaBonusData& data = *answer.megaBonusResponse().megaBonusData;
                   // A fresh stage is a new bonus; were this left set, the end of its timer
                   // wouldn't make it ready.
                   bonus.isCollected(false);
                   bonus.ReplaceCurrentBonus(data.Stage, TimeSpan::FromSeconds(data.Delay));
                   answer.Destroy();
               });
    // Unlike the answer to a request, this leaves isCollected alone.
    OnMessage<MegaBonusUpdate>(feature, contexts, "UpdateMegaBonus", [&](const MegaBonusUpdate& update) {
        bonus.ReplaceCurrentBonus(update.Stage, TimeSpan::FromSeconds(update.DisplayDuration));
    });
    // A newer delay counts, whatever the old one was.
    feature.On("MegaBonusStartTimerSystem", bonus, {MegaBonusMatcher::CurrentBonus()}, [&] {
        const TimeSpan delay = bonus.currentBonus().Timer;
        // An earlier timer left running would make the new bonus ready too soon.
        CancelTimer(timers, TimerName::Megabonus);
        // A delay of 0 or less is ready at once and starts no timer; one of 90 seconds is not
        // ready and starts a timer of that length.
        bonus.isReadyToCollect(delay <= TimeSpan());
        if (delay > TimeSpan()) StartTimer(timers, TimerName::Megabonus, delay, TimeSpan::FromSeconds(1));
    });
    OnTimer(feature, "MegaBonusTimerCompleteHandleSystem", contexts, TimerName::Megabonus, [&] {
        // The old timer may still run out between a collection and the next stage, and a bonus
        // already taken must not be offered again.
        if (!bonus.isCollected()) bonus.isReadyToCollect(true);
    });
}

}  // namespace game
