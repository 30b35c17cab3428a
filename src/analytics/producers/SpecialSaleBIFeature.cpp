#include "app/Features.h"

namespace game {

/// Special sales.
void SpecialSaleBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
