#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Gets to know the opponent when a match was found, and forgets them when it is left.
class OpponentDataFeature : public ecs::Feature {
public:
    explicit OpponentDataFeature(Contexts& contexts);
};

}  // namespace game
