#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Reckons anew, after a purchase, what the player should risk, and has the lobby highlight a board for that.
class RiskFocusFeature final : public ecs::Feature {
public:
    explicit RiskFocusFeature(Contexts& contexts);
};

}  // namespace game
