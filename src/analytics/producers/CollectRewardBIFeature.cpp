#include "app/Features.h"

namespace game {

/// Presents, and what is given for signing in.
void CollectRewardBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
