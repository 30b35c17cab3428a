#include "app/Features.h"

namespace game {

/// Takes back what the player has allowed the game at Facebook, after two questions.
void RevokeAccessFlowFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
