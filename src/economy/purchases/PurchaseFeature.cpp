#include "app/Features.h"

namespace game {

/// Takes a purchase from the tap to the wallet, and tells how it ended.
void PurchaseFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
