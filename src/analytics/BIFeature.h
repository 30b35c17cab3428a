#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Tells the server what the player does. Whoever notices something creates a BI entity with BIEvent, and leaves the
/// rest to this.
class BIFeature final : public ecs::Feature {
public:
    explicit BIFeature(Contexts& contexts);
};

}  // namespace game
