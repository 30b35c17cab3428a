#include "app/Features.h"

namespace game {

/// At the table.
void GamePlayBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
