#include "app/Features.h"

namespace game {

/// The search for an opponent.
void MatchingBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
