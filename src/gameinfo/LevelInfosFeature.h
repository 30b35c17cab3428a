#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Keeps the boards as the server has them, and lets their jackpots grow.
class LevelInfosFeature : public ecs::Feature {
public:
    explicit LevelInfosFeature(Contexts& contexts);
};

/// Locks the boards that the player's level doesn't reach.
class LevelsLockUpdatingFeature : public ecs::Feature {
public:
    explicit LevelsLockUpdatingFeature(Contexts& contexts);
};

}  // namespace game
