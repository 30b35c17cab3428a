#include "app/Features.h"

namespace game {

/// Out of coins.
void OOCBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
