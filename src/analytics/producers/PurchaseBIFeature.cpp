#include "app/Features.h"

namespace game {

/// A purchase, from the first tap to its result.
void PurchaseBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
