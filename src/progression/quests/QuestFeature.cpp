#include "app/Features.h"

namespace game {

/// Quests: tasks for matches, with a reward for each that is done.
void QuestFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
