#include "app/Features.h"

namespace game {

/// What the player has achieved on each board, and what that is worth.
void AchievementsToggleableFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
