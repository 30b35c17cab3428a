#include "app/ViewFeature.h"

#include "app/ReactiveViewBase.h"
#include "contexts/View.h"

namespace game {
namespace {

class UpdateViewDataSystem final : public ecs::System, public ecs::ExecutePhase {
public:
    explicit UpdateViewDataSystem(Contexts& contexts)
        : _subscriptions(contexts.view().GetGroup(ViewMatcher::ViewSubscribe())) {}

    void Execute() override {
        for (const ViewEntity& subscription : _subscriptions.entities()) {
            if (!subscription.hasViewSubscribe()) continue;
            const engine::Ref<ReactiveViewBase> view = subscription.viewSubscribe().ViewInstance;
            if (view) view->UpdateData();
        }
    }

private:
    ecs::GroupOf<ViewEntity> _subscriptions;
};

}  // namespace

ViewFeature::ViewFeature(Contexts& contexts) { Add<UpdateViewDataSystem>(contexts); }

}  // namespace game
