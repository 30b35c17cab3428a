#include "app/Features.h"

namespace game {

/// Blackjack in the games chest: one player against the house.
void BlackJackFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
