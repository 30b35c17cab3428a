#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Shows the opponent's move pass by pass, slowly enough to follow, and tells the server when it has been seen.
class OpponentMoveFeature : public ecs::Feature {
public:
    explicit OpponentMoveFeature(Contexts& contexts);
};

/// Takes in the opponent's whole move. It has the last word over the passes seen before.
class OpponentMoveFeatureSr : public ecs::Feature {
public:
    explicit OpponentMoveFeatureSr(Contexts& contexts);
};

}  // namespace game
