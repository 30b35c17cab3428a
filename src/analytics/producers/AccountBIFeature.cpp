#include "app/Features.h"

namespace game {

/// Questions before an account is deleted or cut off from another service.
void AccountBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
