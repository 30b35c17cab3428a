#pragma once

#include "engine/scene/SceneObject.h"

namespace game {

/// A row of lights, such as those of the days in a row. Each is the first object in one of its children.
class CounterView final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// What has only begun isn't lit: 3 lights two.
    void SetCount(int count);
};

}  // namespace game
