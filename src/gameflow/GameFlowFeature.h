#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Moves the game between its screens and runs what happens on the way. The order of its members decides which of them
/// sees a change in the same frame.
class GameFlowFeature : public ecs::Feature {
public:
    explicit GameFlowFeature(Contexts& contexts);
};

}  // namespace game
