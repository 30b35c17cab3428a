#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// The steps themselves: what each shows, and when it is over.
class FeaturedQueueExecutiveFeature : public ecs::Feature {
public:
    explicit FeaturedQueueExecutiveFeature(Contexts& contexts);
};

}  // namespace game
