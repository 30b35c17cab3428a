#include "app/Features.h"

namespace game {

/// The result of a match, and what is offered after it.
void EndMatchBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
