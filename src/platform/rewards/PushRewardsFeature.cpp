#include "app/Features.h"

namespace game {

/// Lets rewards and notifications suit the player: name, level, coins and usual bet.
void PushRewardsFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
