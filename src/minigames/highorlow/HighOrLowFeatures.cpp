#include "app/Features.h"

namespace game {

/// High or Low: will the player's dice beat the house's?
void HighOrLowFeatures(ecs::Feature&, Contexts&) {}

}  // namespace game
