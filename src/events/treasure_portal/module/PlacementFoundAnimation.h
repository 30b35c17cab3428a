#pragma once

#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace game::treasureportal {

class UIView_Placement;
class UIView_PortalPlacement;

/// A treasure is found: it leaves the earth, a light flies from there to its tablet in the arch, and that begins to
/// shine.
class PlacementFoundAnimation final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// Without a tablet it only leaves the earth. Several may be under way.
    void Animate(UIView_Placement& placement, UIView_PortalPlacement* portalPlacement);

private:
    engine::Routine AnimateRoutine(engine::Ref<UIView_Placement> placement,
                                   engine::Ref<UIView_PortalPlacement> portalPlacement);
    void Fly(engine::Vector2 start, engine::Vector2 end);

    engine::Ref<engine::SceneObject> _trail;
};

}  // namespace game::treasureportal
