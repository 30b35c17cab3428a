#include "app/Features.h"

namespace game {

/// An item that was bought and can be used at once.
void ViPurchaseBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
