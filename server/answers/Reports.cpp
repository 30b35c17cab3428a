#include "backend/records/TrackingEvent.h"
#include "backend/requests/FlexErrorHandler.h"
#include "backend/requests/FunnelRequest.h"
#include "backend/requests/SetAttributionIdRequest.h"
#include "backend/requests/SetConversionDataRequest.h"
#include "backend/requests/TrackBIEventRequest.h"
#include "backend/requests/TrackScreenshotRequest.h"
#include "engine/platform/Files.h"
#include "platform/identity/PracticePostRequest.h"
#include "server/Answer.h"
#include "server/HubAnswer.h"
#include "server/PracticeServer.h"

namespace game::practice {

static const Answer<FunnelRequest> funnel([](Call& call, const FunnelRequest& request) {
    engine::AppendToFile(call.server.PathOf("funnel.log"), WriteJson(request) + '\n');
});

static const Answer<FlexErrorHandler> errorReport([](Call& call, const FlexErrorHandler& request) {
    engine::AppendToFile(call.server.PathOf("errors.log"), WriteJson(request) + '\n');
});

static const Answer<TrackBIEventRequest> event([](Call& call, const TrackBIEventRequest& request) {
    engine::AppendToFile(call.server.PathOf("events.log"), WriteJson(request) + '\n');
});

/// What the player's friends would see.
static const Answer<PracticePostRequest> post([](Call& call, const PracticePostRequest& request) {
    engine::AppendToFile(call.server.PathOf("posts.log"), WriteJson(request) + '\n');
});

/// Nobody here counts players or looks at their screens.
static const HubAnswer<TrackingEvent, void> tracking("TrackingHub", "Send", [](HubClient&, const TrackingEvent&) {});
static const Answer<TrackScreenshotRequest> screenshot([](Call&, const TrackScreenshotRequest&) {});
static const Answer<SetConversionDataRequest> source([](Call&, const SetConversionDataRequest&) {});
static const Answer<SetAttributionIdRequest> attribution([](Call&, const SetAttributionIdRequest&) {});

}  // namespace game::practice
