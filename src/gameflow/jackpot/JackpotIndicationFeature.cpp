#include "app/Features.h"

namespace game {

/// Marks a match on a board that has a jackpot.
void JackpotIndicationFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
