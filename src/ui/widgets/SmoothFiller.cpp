/*
 * Every late frame the right anchor of this object moves closer to that of the goal, and the gap
 * between them shrinks by a share that depends on the time passed.
 */
#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/scene/Component.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"

namespace game {

/// Catches up with what a progress bar has gained. What is lost goes at once.
class SmoothFiller final : public engine::Component, public engine::LateFrameHook {
public:
    static const engine::ComponentClass type;

private:
    void OnEnabled() override { _isNew = true; }

    void OnLateFrame() override {
        constexpr float haste = 7, near = .002f;
        const float goal = _goal->anchorMax().x, way = goal - transform().anchorMax().x;
        // A loss makes the way negative, so it counts as near and is taken in one step. So is the
        // first frame after being enabled.
        const bool isThere = std::exchange(_isNew, false) || way < near || engine::isMotionReduced();
        // The exponent makes the pace independent of the frame rate: after .1 s about half of a
        // gap is left, .5 becoming .25.
        const float left = isThere ? 0 : way * std::exp(-haste * engine::Stage::current().clock().deltaTime());
        transform().anchors(transform().anchorMin(), {goal - left, transform().anchorMax().y});
    }

    engine::Ref<engine::Transform> _goal;
    bool _isNew = false;
};

const engine::ComponentClass SmoothFiller::type =
    engine::Describe<SmoothFiller>("SmoothFiller", {{"goal", &SmoothFiller::_goal}});

}  // namespace game
