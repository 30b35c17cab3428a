#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Destroys the notices of what disappeared, one frame after they were left.
class CleanupFeature : public ecs::Feature {
public:
    explicit CleanupFeature(Contexts& contexts);
};

}  // namespace game
