#pragma once

#include "app/PlatformFeatures.h"
#include "ecs/Systems.h"

namespace game {

class Contexts;

/// What only phones and tablets do.
class MobileFeature : public ecs::Feature, public IMobileFeature {
public:
    explicit MobileFeature(Contexts& contexts);
};

}  // namespace game
