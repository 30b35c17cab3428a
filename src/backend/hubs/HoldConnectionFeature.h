#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Keeps both connections to the hubs awake, follows the clocks of their servers, and tells the player when the server
/// is out of reach.
class HoldConnectionFeature : public ecs::Feature {
public:
    explicit HoldConnectionFeature(Contexts& contexts);
};

}  // namespace game
