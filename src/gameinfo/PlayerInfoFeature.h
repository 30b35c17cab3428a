#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Seats the player and a stand-in for the opponent, and keeps the ranks of both up to date.
class PlayerInfoFeature : public ecs::Feature {
public:
    explicit PlayerInfoFeature(Contexts& contexts);
};

/// Asks for the rank, wins and losses of a player after a match.
class PlayerDetailsFeature : public ecs::Feature {
public:
    explicit PlayerDetailsFeature(Contexts& contexts);
};

}  // namespace game
