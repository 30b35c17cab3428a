#include "app/Features.h"

namespace game {

/// The shop of the device: what it sells, and what it has delivered and the server has yet to confirm.
void PurchasesFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
