#pragma once

#include <functional>

#include "app/PlatformFeatures.h"
#include "ecs/Systems.h"

namespace game {

class Contexts;

/// What only phones and tablets do.
class MobileFeature : public ecs::Feature, public IMobileFeature {
public:
    MobileFeature(Contexts& contexts, std::function<void()> quit);
};

}  // namespace game
