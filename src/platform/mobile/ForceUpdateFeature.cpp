#include "app/Features.h"

namespace game {

/// Leads whose game is too old to the new version.
void ForceUpdateFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
