#include "app/Features.h"

namespace game {

/// Tells the network that the player has signed in with when they reach a level.
void FBAnalyticFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
