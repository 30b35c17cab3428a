#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Keeps the player's profile up to date: bets, experience, statistics, score.
class PlayerDataFeature : public ecs::Feature {
public:
    explicit PlayerDataFeature(Contexts& contexts);
};

}  // namespace game
