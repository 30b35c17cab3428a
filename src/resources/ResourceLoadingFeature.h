#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Puts the loaders into the DI context as soon as the server has told where everything is.
class ResourceLoadingFeature : public ecs::Feature {
public:
    explicit ResourceLoadingFeature(Contexts& contexts);
};

}  // namespace game
