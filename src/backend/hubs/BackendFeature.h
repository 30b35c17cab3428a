#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Sends the calls that systems make, and clears the Backend context.
class BackendFeature : public ecs::Feature {
public:
    explicit BackendFeature(Contexts& contexts);
};

}  // namespace game
