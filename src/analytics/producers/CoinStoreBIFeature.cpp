#include "app/Features.h"

namespace game {

/// The coin store.
void CoinStoreBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
