#include "app/Features.h"

namespace game {

/// Shows the coupon that a link has brought.
void OpenPendingCouponFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
