/*
 * Shine sets a goal and OnAnimate moves the alpha towards it frame by frame; only when that has
 * reached 0 does the object switch itself off.
 */
#include "ui/widgets/Light.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Graphic.h"

namespace game {

const engine::ComponentClass Light::type = engine::Describe<Light>("Light", {});

/// Seconds from dark to bright, and back.
constexpr float UpTime = .1f, DownTime = .16f;

engine::Graphic& Light::picture() const { return *object().GetComponent<engine::Graphic>(); }

void Light::Shine(float strength) {
    _strength = strength;
    const bool isSeen = object().parent()->activeInHierarchy();
    if (isSeen && object().activeSelf()) return;
    object().SetActive(strength > 0);
    // OnEnabled gives the full strength at once, which suits a light nobody sees yet. Where it is
    // seen, the fade starts from 0.
    if (isSeen) picture().alpha(0);
}

void Light::OnEnabled() { picture().alpha(_strength); }

void Light::OnAnimate() {
    const float alpha = picture().alpha(), passed = engine::Stage::current().clock().deltaTime();
    // From .5 towards 1, a frame of .016 s gives .66. The clamp ends exactly on the strength,
    // which the comparison needs.
    if (alpha != _strength)
        picture().alpha(std::clamp(_strength, alpha - passed / DownTime, alpha + passed / UpTime));
    else if (alpha == 0)
        object().SetActive(false);
}

}  // namespace game
