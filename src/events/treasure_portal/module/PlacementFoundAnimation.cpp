/*
 * Plays what follows a find, in a separate routine per call: a pause, the treasure fades from the
 * ground, a light flies to the tablet, and the tablet turns on. Each flight uses its own copy of
 * the trail, so several can overlap.
 */
#include "events/treasure_portal/module/PlacementFoundAnimation.h"

#include <cmath>
#include <numbers>

#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Particles.h"
#include "events/treasure_portal/module/UIView_Grid.h"
#include "events/treasure_portal/module/UIView_PortalPlacements.h"

namespace game::treasureportal {

const engine::ComponentClass PlacementFoundAnimation::type =
    engine::Describe<PlacementFoundAnimation>("PlacementFoundAnimation", {{"trail", &PlacementFoundAnimation::_trail}});

// Shared by the tween and the routine's wait, so that the tablet turns on as the light arrives.
constexpr float FlightTime = .35f;

void PlacementFoundAnimation::Animate(UIView_Placement& placement, UIView_PortalPlacement* portalPlacement) {
    StartRoutine(AnimateRoutine(placement, portalPlacement));
}

engine::Routine PlacementFoundAnimation::AnimateRoutine(engine::Ref<UIView_Placement> placement,
                                                        engine::Ref<UIView_PortalPlacement> portalPlacement) {
    co_await engine::Seconds(.75);
    // The ground may have been rebuilt during the pause, and there may be no tablet, so both are
    // tested after it.
    if (placement) placement->TurnOff();
    if (!placement || !portalPlacement) co_return;
    co_await engine::Seconds(.15);
    Fly(placement->transform().worldRectangle().center(), portalPlacement->transform().worldRectangle().center());
    co_await engine::Seconds(FlightTime);
    portalPlacement->TurnOn();
}

/// In an arc, with sparks that stay behind for a moment.
void PlacementFoundAnimation::Fly(engine::Vector2 start, engine::Vector2 end) {
    constexpr float height = 120, afterglow = 1;
    engine::SceneObject& trail = _trail->Copy(&object());
    trail.SetActive(true);
    const auto fly = [&trail, start, end](float share) {
        // The sine adds nothing at either end and the full 120 halfway, so the arc still meets
        // both given points.
        const float rise = height * std::sin(share * std::numbers::pi_v<float>);
        const engine::Vector2 place = engine::Lerp(start, end, share) + engine::Vector2(0, rise);
        trail.Child(0)->transform().position(place);
        auto& sparks = *trail.GetComponent<engine::Particles>();
        sparks.Emit(1);
        // The copy stays put while its first child travels, so the light's place is converted into
        // the copy's own space.
        sparks.particles().back().position = trail.transform().worldToLocal().Point(place).xy();
    };
    engine::StartTween(trail, {{FlightTime, fly, engine::Ease::InOutSine}}, [&trail] {
        // Hides the light at once but keeps the copy for another second, because the sparks belong
        // to it.
        trail.Child(0)->SetActive(false);
        trail.DestroyAfter(afterglow);
    });
}

}  // namespace game::treasureportal
