#include "lobby/ForegroundCameraView.h"

#include "contexts/View.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"

namespace game {

const engine::ComponentClass ForegroundCameraView::type =
    engine::Describe<ForegroundCameraView>("ForegroundCameraView", {}, {}, &ReactiveViewBase::type);

void ForegroundCameraView::ViewAwake() {
    SubscribeEntitiesWithComponents(ViewMatcher::Blured(), [this](const auto& blured) {
        object().GetComponent<engine::Canvas>()->enabled(blured.count() == 0);
    });
}

}  // namespace game
