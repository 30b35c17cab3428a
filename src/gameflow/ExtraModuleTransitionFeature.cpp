#include "app/Features.h"

namespace game {

/// The way from the lobby into an event with screens of its own, and back.
void ExtraModuleTransitionFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
