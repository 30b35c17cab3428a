#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Plays a move for the player when there is nothing to choose, unless the player takes a checker first.
class AutoPassCheckersFeature : public ecs::Feature {
public:
    explicit AutoPassCheckersFeature(Contexts& contexts);
};

}  // namespace game
