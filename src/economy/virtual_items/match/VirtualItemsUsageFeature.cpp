#include "app/Features.h"

namespace game {

/// A blessing lasts for one match.
void VirtualItemsUsageFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
