#include "app/Features.h"

namespace game {

/// The treasure portal.
void TreasurePortalBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
