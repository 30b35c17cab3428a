#include "backend/requests/FlexErrorHandler.h"
#include "backend/requests/FunnelRequest.h"
#include "engine/platform/Files.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"

namespace game::practice {

static const Answer<FunnelRequest> funnel([](Call& call, const FunnelRequest& request) {
    engine::AppendToFile(call.server.PathOf("funnel.log"), WriteJson(request) + '\n');
});

static const Answer<FlexErrorHandler> errorReport([](Call& call, const FlexErrorHandler& request) {
    engine::AppendToFile(call.server.PathOf("errors.log"), WriteJson(request) + '\n');
});

}  // namespace game::practice
