#include "app/Features.h"

namespace game {

/// The challenge: a path of boards, with a prize at its end.
void ChallengeFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
