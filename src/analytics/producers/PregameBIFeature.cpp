#include "app/Features.h"

namespace game {

/// The cards of boards, before a match.
void PregameBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
