#include "app/Features.h"
#include "backend/http/IRequestManager.h"
#include "backend/requests/CollectMegaBonusRequest.h"
#include "backend/requests/GetMegaBonusStage.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/WebService.h"
#include "engine/scene/Stage.h"

namespace game {

static void AddResponse(WebServiceContext& service, const RequestBase& request) {
    if (const auto* collect = dynamic_cast<const Request<CollectMegaBonusRequest>*>(&request))
        service.CreateEntity().AddMegaBonusCollectResponse(collect->Response.Success);
    if (const auto* stage = dynamic_cast<const Request<GetMegaBonusStage>*>(&request))
        service.CreateEntity().AddMegaBonusResponse(std::make_shared<MegaBonusData>(stage->Response));
}

/// Sends requests that are entities, and makes entities of their answers.
void WebServiceFeature(ecs::Feature& requests, Contexts& contexts) {
    WebServiceContext& service = contexts.webService();
    requests.On("WebRequestSystem", service, {WebServiceMatcher::Request()}, [&](WebServiceEntity& entity) {
        const std::shared_ptr<RequestBase> request = entity.request().Request;
        if (request->Sent) return;
        const auto remove = [weak = ecs::WeakEntity(entity)] {
            if (ecs::Entity* sent = weak.get()) sent->Destroy();
        };
        const auto onAnswer = [&service, request, remove](engine::Unit) {
            AddResponse(service, *request);
            remove();
        };
        // The coins may have been paid all the same. As after a refusal, the game asks when the next ones come.
        const auto onFailure = [&service, request, remove](std::exception_ptr) {
            if (request->Command() == CommandAlias::CollectMegaBonus) AddResponse(service, *request);
            remove();
        };
        contexts.dI().requestManager()->SendRequest(request)(onAnswer, onFailure).Forget();
        // Then it may be sent anew.
        engine::Stage::current().After(SecondsToWait, remove).Forget();
    });
}

}  // namespace game
