#include "app/Features.h"

namespace game {

/// Matches with friends, until they begin.
void PlayWithFriendsBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
