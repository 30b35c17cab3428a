#include "app/Features.h"

namespace game {

/// High or Low: will the next card be higher or lower?
void HighOrLowFeatures(ecs::Feature&, Contexts&) {}

}  // namespace game
