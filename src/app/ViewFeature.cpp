#include "app/Features.h"
#include "app/ReactiveViewBase.h"
#include "contexts/View.h"

namespace game {

/// Brings changed data to the views on the screen. Belongs behind the features that change it.
void ViewFeature(ecs::Feature& views, Contexts& contexts) {
    views.EachFrame("UpdateViewDataSystem", [&] {
        for (const ViewEntity& subscription : contexts.view().GetGroup(ViewMatcher::ViewSubscribe()).entities()) {
            if (!subscription.hasViewSubscribe()) continue;
            const engine::Ref<ReactiveViewBase> view = subscription.viewSubscribe().ViewInstance;
            if (view) view->UpdateData();
        }
    });
}

}  // namespace game
