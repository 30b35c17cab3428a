#include "app/Features.h"

namespace game {

/// The mark in the lobby for quests that the player has not seen.
void QuestNotificationFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
