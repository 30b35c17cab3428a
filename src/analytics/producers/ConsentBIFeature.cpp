#include "app/Features.h"

namespace game {

/// What players are asked to agree to. Before they have signed in it counts for the funnel only.
void ConsentBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
