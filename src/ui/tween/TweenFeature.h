#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Moves the tweens on and ends them.
class TweenFeature final : public ecs::Feature {
public:
    explicit TweenFeature(Contexts& contexts);
};

}  // namespace game
