#include "app/Features.h"

namespace game {

/// Hands over what the server has sent the player, one gift after the other.
void CollectMessageFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
