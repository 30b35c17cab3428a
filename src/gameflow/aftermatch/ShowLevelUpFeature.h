#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Celebrates each level that the player has reached, one after the other.
class ShowLevelUpFeature : public ecs::Feature {
public:
    explicit ShowLevelUpFeature(Contexts& contexts);
};

}  // namespace game
