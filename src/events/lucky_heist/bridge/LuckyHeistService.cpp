/*
 * Gives the heist module its configuration and carries its requests and reports out. GetConfig
 * hands out a copy of the stored response with the time left filled in. SendOpenLevel writes a
 * successful answer to the heist context before it passes it on, while SendClick passes its answer
 * on without touching the context. SendBI describes a report as one new entity.
 */
#include "events/lucky_heist/bridge/LuckyHeistService.h"

#include "app/Timers.h"
#include "backend/records/LuckyHeistConfigurationResponse.h"
#include "backend/records/LuckyHeistOpenLevelResponse.h"
#include "backend/records/LuckyHeistResponse.h"
#include "backend/reports/BIAttributes.h"
#include "backend/requests/LuckyHeistClickBackendRequest.h"
#include "backend/requests/LuckyHeistOpenLevelRequest.h"
#include "contexts/BI.h"
#include "contexts/Heist.h"
#include "contexts/Timers.h"
#include "events/EventRequest.h"

namespace game {

static std::shared_ptr<LuckyHeistResponse> With(const LuckyHeistResponse& heist,
                                                const LuckyHeistConfigurationResponse& event) {
    // This copies only the pointer to the configuration, so a new one is put in its place and the
    // original record stays unchanged.
    auto changed = std::make_shared<LuckyHeistResponse>(heist);
    changed->Configuration = std::make_shared<LuckyHeistConfigurationResponse>(event);
    return changed;
}

std::shared_ptr<const LuckyHeistResponse> LuckyHeistService::GetConfig() {
    if (!_contexts.heist().hasConfigResponse()) return nullptr;
    const LuckyHeistResponse& heist = *_contexts.heist().configResponse().Value;
    const TimersEntity* timer = GetTimerEntity(_contexts.timers(), TimerName::Heist, TimerStatus::Running);
    LuckyHeistConfigurationResponse event = *heist.Configuration;
    // The stored Duration doesn't run down, so the running timer supplies the seconds left: 90000
    // milliseconds give 90. Without a running timer it's 0.
    event.Duration = timer ? timer->timeLeft().Value.milliseconds / 1000 : 0;
    return With(heist, event);
}

void LuckyHeistService::SendOpenLevel(Callback<LuckyHeistOpenLevelResponse> callback) {
    const EventRequestFaults faults{"[LH] Wrong attempt to make LuckyHeistOpenLevel!",
                                    "[LH] LuckyHeistOpenLevel error with message: "};
    // The contexts are captured instead of this, so the answer doesn't depend on the service still
    // being there.
    AskForEvent(_contexts, LuckyHeistOpenLevelRequest(), faults, [&contexts = _contexts, callback](const auto& answer) {
        HeistContext& heist = contexts.heist();
        // A refused or empty answer leaves the stored response alone but still reaches the
        // callback.
        if (answer && answer->Success && answer->Configuration && heist.hasConfigResponse())
            heist.ReplaceConfigResponse(With(*heist.configResponse().Value, *answer->Configuration));
        callback(answer);
    });
}

void LuckyHeistService::SendClick(std::vector<LuckyHeistCardState> currentLevelMap,
                                  Callback<LuckyHeistOpenedCardResponse> callback) {
    LuckyHeistClickBackendRequest request;
    request.CurrentLevelMap = std::move(currentLevelMap);
    const EventRequestFaults faults{"[LH] Wrong attempt to make LuckyHeistClickBackendRequest!",
                                    "[LH] LuckyHeistClickBackendRequest error with message: "};
    AskForEvent(_contexts, std::move(request), faults, std::move(callback));
}

void LuckyHeistService::SendBI(const std::string& name, const std::string& type, const std::string& subtype, int amount,
                               BIAttributes attributes) {
    BIEntity& event = _contexts.bI().CreateEntity();
    event.AddBIEvent(name);
    event.AddBIEventType(type);
    // An empty subtype and an amount of 0 are left off the report instead of being sent as values.
    if (!subtype.empty()) event.AddBIEventSubType(subtype);
    if (amount) event.AddBIEventAmount(amount);
    event.AddBIEventAttributes(std::make_shared<BIAttributes>(std::move(attributes)));
}

}  // namespace game
