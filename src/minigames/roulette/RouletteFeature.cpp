#include "app/Features.h"

namespace game {

/// The small roulette: thirteen numbers, and what lies between them.
void RouletteFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
