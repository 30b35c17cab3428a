#include "app/Features.h"

namespace game {

/// Fetches how an item looks on the board before it is used.
void VirtualItemsAssetBundlesFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
