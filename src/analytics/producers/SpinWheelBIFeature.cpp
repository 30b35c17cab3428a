#include "app/Features.h"

namespace game {

/// The spin wheel.
void SpinWheelBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
