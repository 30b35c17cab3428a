#include "app/Features.h"

namespace game {

/// The wheel that brings coins and items each day.
void SpinWheelFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
