#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Stands in for the dice on the screen: they land one frame after they are thrown.
class HeadlessDiceFeature : public ecs::Feature {
public:
    explicit HeadlessDiceFeature(Contexts& contexts);
};

}  // namespace game
