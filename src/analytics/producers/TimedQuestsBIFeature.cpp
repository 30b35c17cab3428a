#include "app/Features.h"

namespace game {

/// Quests of the day and of the week.
void TimedQuestsBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
