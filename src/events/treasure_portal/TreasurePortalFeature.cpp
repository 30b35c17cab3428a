#include "app/Features.h"

namespace game {

/// The Treasure Portal: digging for treasures, door after door.
void TreasurePortalFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
