#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Opens each turn that the server announces once the turn before it is over, and finds out whether the player may
/// roll.
class TurnStartFeature : public ecs::Feature {
public:
    explicit TurnStartFeature(Contexts& contexts);
};

}  // namespace game
