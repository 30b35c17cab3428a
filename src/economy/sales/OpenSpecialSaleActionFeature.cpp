#include "app/Features.h"

namespace game {

/// Opens a special sale from anywhere, with its picture.
void OpenSpecialSaleActionFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
