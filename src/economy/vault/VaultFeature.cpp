#include "app/Features.h"

namespace game {

/// A pot of coins that each match adds to.
void VaultFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
