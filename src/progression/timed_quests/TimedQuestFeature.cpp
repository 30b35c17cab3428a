#include "app/Features.h"

namespace game {

/// Quests of the day and of the week, and what they bring.
void TimedQuestFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
