#include "app/Features.h"

namespace game {

/// The Card Room: blackjack at a table of its own.
void BlackjackCasinoFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
