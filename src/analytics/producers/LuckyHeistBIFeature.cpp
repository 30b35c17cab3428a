#include "app/Features.h"

namespace game {

/// The heist.
void LuckyHeistBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
