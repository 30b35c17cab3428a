#include "app/Features.h"

namespace game {

/// Emoji and messages between the two players of a match.
void ChatFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
