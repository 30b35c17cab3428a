#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Asks for the configuration when the player has signed in, and applies the first settings in it.
class GameConfigFeature : public ecs::Feature {
public:
    explicit GameConfigFeature(Contexts& contexts);
};

}  // namespace game
