#include "app/Features.h"

namespace game {

/// Shows new players around: hints during their first match, and later one for each thing that is new to them.
void FtueFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
