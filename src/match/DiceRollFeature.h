#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// The dice of the turn: ready, asked for, or not the player's.
class DiceRollFeature : public ecs::Feature {
public:
    explicit DiceRollFeature(Contexts& contexts);
};

/// Takes in what the server has rolled, for either side.
class DiceDropFlowFeature : public ecs::Feature {
public:
    explicit DiceDropFlowFeature(Contexts& contexts);
};

}  // namespace game
