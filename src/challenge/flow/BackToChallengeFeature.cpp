#include "app/Features.h"

namespace game {

/// Takes whoever has played for the challenge back to its path, with all that has happened there.
void BackToChallengeFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
