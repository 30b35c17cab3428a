#include "app/Features.h"

namespace game {

/// The quest board.
void QuestsBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
