#include "app/Features.h"

namespace game {

/// The store of items: sections, prices and what the player owns.
void VirtualItemsStoreFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
