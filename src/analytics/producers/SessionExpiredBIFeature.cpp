#include "app/Features.h"

namespace game {

/// The session has ended, so only the funnel can tell of it.
void SessionExpiredBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
