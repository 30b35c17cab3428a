#include "app/Features.h"

namespace game {

/// The store of coins, and the offer to a player who has run out of them.
void StoreFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
