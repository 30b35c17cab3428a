#pragma once

#include <vector>

#include "engine/rx/Subscription.h"
#include "engine/scene/SceneObject.h"
#include "events/treasure_portal/module/Models.h"

namespace game::treasureportal {

class FeatureConfiguration;
class UIView_Grid;
class UIView_Tile;

/// The first dig: all is dim but one place after the other, along the first treasures. Tapping there is digging.
class Tutorial final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// On the ground that is shown. Who has dug there already needs no explanation.
    void StartTutorial(const FeatureConfiguration& configuration);

private:
    void ShowTutorialSegment();
    void ExitTutorialFlow();

    engine::Ref<UIView_Grid> _grid;
    engine::Ref<engine::SceneObject> _tapAnimation;
    std::vector<engine::Ref<engine::SceneObject>> _hideDuringFlow;

    /// Still to be shown, the next one at the end.
    std::vector<Point> _places;
    engine::Subscription _click;
};

}  // namespace game::treasureportal
