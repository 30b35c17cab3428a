#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Advances the named timers by real time, completes them and removes them one frame later.
class TimersFeature : public ecs::Feature {
public:
    explicit TimersFeature(Contexts& contexts);
};

}  // namespace game
