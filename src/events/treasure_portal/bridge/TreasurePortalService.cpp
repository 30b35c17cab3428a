/*
 * Answers the portal's three calls: the opening state from the stored event, the welcome bonus and
 * the tile clicks by requests to the server. Each call answers null at once when no event is
 * stored, so callers must cope with a callback that runs before the call returns.
 */
#include "events/treasure_portal/bridge/TreasurePortalService.h"

#include "app/Timers.h"
#include "backend/records/treasureportal/TreasurePortalClickResponse.h"
#include "backend/records/treasureportal/TreasurePortalCollectWelcomeBonusResponse.h"
#include "backend/records/treasureportal/TreasurePortalConfigurationResponse.h"
#include "backend/records/treasureportal/TreasurePortalResponse.h"
#include "backend/requests/TreasurePortalClickBackedRequest.h"
#include "backend/requests/TreasurePortalCollectWelcomeBonusRequest.h"
#include "contexts/Timers.h"
#include "contexts/TreasurePortal.h"
#include "engine/Log.h"
#include "events/EventRequest.h"
#include "events/treasure_portal/TreasurePortal.h"
#include "util/Format.h"

namespace game {

using namespace treasureportal;

void TreasurePortalService::Initialize(Callback<TreasurePortalResponse> callback) {
    const TreasurePortalEntity* config = TryGetConfig(_contexts.treasurePortal());
    if (!config) return callback(nullptr);
    // Both the response and its configuration are copied, because a copy of the response alone
    // would share the configuration, and the new Duration would then be written into the stored
    // event.
    TreasurePortalResponse response = *config->treasurePortalResponse().Value;
    response.Configuration = std::make_shared<TreasurePortalConfigurationResponse>(*response.Configuration);
    const TimersEntity* timer = GetTimerEntity(_contexts.timers(), TimerName::TreasurePortal, TimerStatus::Running);
    // The stored Duration is as old as the answer, so the running timer gives the time that is
    // left: 90000 ms become 90 s. No running timer gives 0, which the portal treats as over.
    response.Configuration->Duration = timer ? timer->timeLeft().Value.milliseconds / 1000 : 0;
    callback(std::make_shared<const TreasurePortalResponse>(std::move(response)));
}

/// Without an event nobody is asked.
static bool HasEvent(Contexts& contexts, const char* call) {
    if (TryGetConfig(contexts.treasurePortal())) return true;
    engine::LogError(Format("[TP] {0} config not found!", call));
    return false;
}

void TreasurePortalService::CollectWelcomeBonus(Callback<TreasurePortalCollectWelcomeBonusResponse> callback) {
    if (!HasEvent(_contexts, "CollectWelcomeBonus")) return callback(nullptr);
    const EventRequestFaults faults{"[TP] Wrong attempt to make CollectWelcomeBonus!",
                                    "[TP] CollectWelcomeBonus error with message: ", true};
    AskForEvent(_contexts, TreasurePortalCollectWelcomeBonusRequest(), faults, std::move(callback));
}

void TreasurePortalService::ClickTile(const Point& openedPosition, Callback<TreasurePortalClickResponse> callback) {
    // The callback gets null, which the portal takes as a failed click and leaves.
    if (!HasEvent(_contexts, "SendClick")) return callback(nullptr);
    TreasurePortalClickBackedRequest request;
    request.OpenedPosition = openedPosition;
    const EventRequestFaults faults{"[TP] Wrong attempt to make TreasurePortalClickRequest!",
                                    "[TP] TreasurePortalClickBackedRequest error with message: ", true};
    AskForEvent(_contexts, std::move(request), faults, std::move(callback));
}

}  // namespace game
