#include "app/Features.h"

namespace game {

/// What the small games of the lobby share, and the popup they open from.
void MiniGamesFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
