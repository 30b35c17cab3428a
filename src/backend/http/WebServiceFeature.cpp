#include "backend/http/WebServiceFeature.h"

#include "backend/http/IRequestManager.h"
#include "backend/requests/CollectMegaBonusRequest.h"
#include "backend/requests/GetMegaBonusStage.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/WebService.h"

namespace game {
namespace {

class WebRequestSystem final : public ecs::ReactiveSystem<WebServiceEntity> {
public:
    explicit WebRequestSystem(Contexts& contexts)
        : ReactiveSystem(contexts.webService(), {WebServiceMatcher::Request()}), _contexts(contexts) {}

private:
    bool Filter(WebServiceEntity& entity) override { return entity.hasRequest() && !entity.request().Request->Sent; }

    void Execute(const Entities& entities) override {
        for (WebServiceEntity& entity : entities) {
            const std::shared_ptr<RequestBase> request = entity.request().Request;
            const auto onAnswer = [&service = _contexts.webService(), request,
                                   weak = ecs::WeakEntity(entity)](engine::Unit) {
                AddResponse(service, *request);
                if (ecs::Entity* sent = weak.get()) sent->Destroy();
            };
            const auto onError = [](std::exception_ptr) {};
            _contexts.dI().requestManager()->SendRequest(request)(onAnswer, onError).Forget();
        }
    }

    static void AddResponse(WebServiceContext& service, const RequestBase& request) {
        if (const auto* collect = dynamic_cast<const Request<CollectMegaBonusRequest>*>(&request))
            service.CreateEntity().AddMegaBonusCollectResponse(collect->Response.Success);
        if (const auto* stage = dynamic_cast<const Request<GetMegaBonusStage>*>(&request))
            service.CreateEntity().AddMegaBonusResponse(std::make_shared<MegaBonusData>(stage->Response));
    }

    Contexts& _contexts;
};

}  // namespace

WebServiceFeature::WebServiceFeature(Contexts& contexts) { Add<WebRequestSystem>(contexts); }

}  // namespace game
