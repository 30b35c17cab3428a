#include "app/Features.h"

namespace game {

/// The small games at the edge of a match: blackjack and roulette.
void MiniGamesFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
