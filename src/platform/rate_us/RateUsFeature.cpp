#include "app/Features.h"

namespace game {

/// Asks happy players for stars, and thanks them with coins.
void RateUsFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
