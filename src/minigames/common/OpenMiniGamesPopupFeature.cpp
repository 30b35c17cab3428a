#include "app/Features.h"

namespace game {

/// Opens the mini-games on the one that was chosen.
void OpenMiniGamesPopupFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
