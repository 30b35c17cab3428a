#include "app/Features.h"

namespace game {

/// The Lucky Heist: safes to crack, and what lies in them.
void LuckyHeistFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
