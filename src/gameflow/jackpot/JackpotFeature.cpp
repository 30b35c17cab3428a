#include "app/Features.h"

namespace game {

/// Tells everybody who has won a board's jackpot.
void JackpotFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
