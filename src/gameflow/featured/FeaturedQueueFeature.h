#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Asks the server what to show in the lobby, and shows it step by step.
class FeaturedQueueFeature : public ecs::Feature {
public:
    explicit FeaturedQueueFeature(Contexts& contexts);
};

}  // namespace game
