#include "app/Features.h"

namespace game {

/// The first popups of a new player.
void WelcomeBonusBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
