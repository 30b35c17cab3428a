#include "app/Features.h"

namespace game {

/// The promotion of a board.
void BreakTheBoardBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
