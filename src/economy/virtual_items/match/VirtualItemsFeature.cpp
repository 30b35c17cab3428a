#include "app/Features.h"

namespace game {

/// The items that a player uses in a match: each side sees those of the other.
void VirtualItemsFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
