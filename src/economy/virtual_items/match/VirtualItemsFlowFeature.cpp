#include "app/Features.h"

namespace game {

/// Before the dice fall, shows the blessing, the cup and the dice that their owner has chosen.
void VirtualItemsFlowFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
