#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Gives the player a moment to take a complete move back before the turn ends by itself.
class AutoCompleteFeature : public ecs::Feature {
public:
    explicit AutoCompleteFeature(Contexts& contexts);
};

/// Ends the player's move, sends it to the server and hands the turn on; takes passes of either side back.
class MoveCompleteFeature : public ecs::Feature {
public:
    explicit MoveCompleteFeature(Contexts& contexts);
};

}  // namespace game
