/*
 * Works out an alpha late in the frame for the children of a container, from how far each one's
 * left edge has passed a border. Nothing is remembered between frames, so the fade follows the row
 * whichever way it moves. A child without a CanvasGroup is left as it is.
 */
#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"

namespace engine {
namespace {

/// Fades the children of a row that pass one of two borders: little by little on a soft side, else at once. Each of
/// them has a CanvasGroup.
class ScrollRectAlphaController final : public Component, public LateFrameHook {
public:
    void OnLateFrame() override {
        for (SceneObject* child : container->object().children()) {
            auto* group = child->GetComponent<CanvasGroup>();
            if (group) group->alpha = AlphaAt(child->transform().worldRectangle());
        }
    }

    Ref<Transform> container, leftBorder, rightBorder;
    bool isLeftSoft = false, isRightSoft = false;

private:
    float AlphaAt(const Rectangle& item) const {
        // An item 100 wide that is 25 beyond a soft border gets .75, and from 100 on it gets 0.
        const auto beyond = [&](float way, bool isSoft) {
            return isSoft ? std::clamp(1 - way / item.width, 0.f, 1.f) : 0;
        };
        // A border that isn't set gives 0, which counts as not passed. The right border is asked
        // first and decides if both are passed.
        const float right = rightBorder ? item.x - rightBorder->position().x : 0,
                    left = leftBorder ? leftBorder->position().x - item.x : 0;
        if (right > 0) return beyond(right, isRightSoft);
        return left > 0 ? beyond(left, isLeftSoft) : 1;
    }
};

const ComponentClass type = Describe<ScrollRectAlphaController>(
    "ScrollRectAlphaController", {{"container", &ScrollRectAlphaController::container},
                                  {"left-border", &ScrollRectAlphaController::leftBorder},
                                  {"right-border", &ScrollRectAlphaController::rightBorder},
                                  {"left-soft", &ScrollRectAlphaController::isLeftSoft},
                                  {"right-soft", &ScrollRectAlphaController::isRightSoft}});

}  // namespace
}  // namespace engine
