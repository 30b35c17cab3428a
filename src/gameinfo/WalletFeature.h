#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Takes over what the server says about the coins of the player and the opponent.
class WalletFeature : public ecs::Feature {
public:
    explicit WalletFeature(Contexts& contexts);
};

/// Asks the server for the player's coins when they have changed.
class UserCoinsFeature : public ecs::Feature {
public:
    explicit UserCoinsFeature(Contexts& contexts);
};

}  // namespace game
