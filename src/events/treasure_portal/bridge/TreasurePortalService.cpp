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
#include "events/treasure_portal/TreasurePortal.h"
#include "gameinfo/Ask.h"

namespace game {

using namespace treasureportal;

void TreasurePortalService::Initialize(Callback<TreasurePortalResponse> callback) {
    const TreasurePortalEntity* config = TryGetConfig(_contexts.treasurePortal());
    if (!config) return callback(nullptr);
    TreasurePortalResponse response = *config->treasurePortalResponse().Value;
    response.Configuration = std::make_shared<TreasurePortalConfigurationResponse>(*response.Configuration);
    const TimersEntity* timer = GetTimerEntity(_contexts.timers(), TimerName::TreasurePortal, TimerStatus::Running);
    response.Configuration->Duration = timer ? timer->timeLeft().Value.milliseconds / 1000 : 0;
    callback(std::make_shared<const TreasurePortalResponse>(std::move(response)));
}

void TreasurePortalService::CollectWelcomeBonus(Callback<TreasurePortalCollectWelcomeBonusResponse> callback) {
    AskAndWait(_contexts, TreasurePortalCollectWelcomeBonusRequest(), std::move(callback));
}

void TreasurePortalService::ClickTile(const Point& openedPosition, Callback<TreasurePortalClickResponse> callback) {
    TreasurePortalClickBackedRequest request;
    request.OpenedPosition = openedPosition;
    AskAndWait(_contexts, std::move(request), std::move(callback));
}

}  // namespace game
