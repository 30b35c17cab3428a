#include "app/Features.h"

namespace game {

/// The lobby and its top bar.
void LobbyBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
