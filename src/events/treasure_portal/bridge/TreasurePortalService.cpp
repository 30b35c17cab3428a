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
#include "events/treasure_portal/TreasurePortal.h"
#include "gameinfo/Ask.h"
#include "util/Format.h"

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

/// Nothing but "ok" is good. Without an event nobody is asked.
template <class TRequest>
static void AskPortal(Contexts& contexts, const char* name, TRequest request,
                      std::function<void(std::shared_ptr<const typename TRequest::Answer>)> use) {
    if (!TryGetConfig(contexts.treasurePortal())) {
        engine::LogError(Format("[TP] {0} config not found!", name));
        return use(nullptr);
    }
    const auto onAnswer = [use](const Request<TRequest>& answered) {
        const bool isGood = answered.Status.Status == "ok";
        use(isGood ? std::make_shared<const typename TRequest::Answer>(answered.Response) : nullptr);
    };
    const auto onFailure = [use](std::exception_ptr failure) {
        engine::LogFailure(failure);
        use(nullptr);
    };
    contexts.dI().requestManager()->Send(std::move(request))(onAnswer, onFailure).Forget();
}

void TreasurePortalService::CollectWelcomeBonus(Callback<TreasurePortalCollectWelcomeBonusResponse> callback) {
    AskPortal(_contexts, "CollectWelcomeBonus", TreasurePortalCollectWelcomeBonusRequest(), std::move(callback));
}

void TreasurePortalService::ClickTile(const Point& openedPosition, Callback<TreasurePortalClickResponse> callback) {
    TreasurePortalClickBackedRequest request;
    request.OpenedPosition = openedPosition;
    AskPortal(_contexts, "SendClick", std::move(request), std::move(callback));
}

}  // namespace game
