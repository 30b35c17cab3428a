#include "app/Features.h"

namespace game {

/// Break the Board: points from matches, with prizes on the way to the last one.
void BreakTheBoardToggleableFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
