#include "app/Features.h"

namespace game {

/// The slot machine: lines, wins and free spins.
void SlotsFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
