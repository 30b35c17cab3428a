#include "app/ReactiveViewBase.h"
#include "contexts/View.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"

namespace game {
namespace {

/// Spares the drawing of its canvas while a blurred picture stands in front of it.
class ForegroundCameraView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewAwake() override {
        SubscribeEntitiesWithComponents(ViewMatcher::Blured(), [this](const auto& blured) {
            object().GetComponent<engine::Canvas>()->enabled(blured.count() == 0);
        });
    }
};

const engine::ComponentClass ForegroundCameraView::type =
    engine::Describe<ForegroundCameraView>("ForegroundCameraView", {}, {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
