#include "app/Features.h"

namespace game {

/// Special sales: more for the same price, for a short time.
void SpecialSaleFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
