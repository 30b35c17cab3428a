#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {
class ScrollView;
}

namespace game::treasureportal {

class FeatureConfiguration;

/// The way over the hills, with a chest for each level. Who taps a hill learns what is in its chest.
class UIView_LevelMap final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// Shows how far the player has come; animated, the chest of the level that was won opens, and the way goes on.
    void Init(const FeatureConfiguration& portal, bool animate);

private:
    void ScrollTo(float height, bool animate);

    /// Patterns, for every second level each.
    engine::Ref<engine::SceneObject> _right, _left;
    engine::Ref<engine::ScrollView> _scroll;
};

}  // namespace game::treasureportal
