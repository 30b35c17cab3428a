#include "app/Features.h"

namespace game {

/// Checkers that the player collects, each with a look and benefits of its own.
void CheckerFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
