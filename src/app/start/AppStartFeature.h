#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// From the first frame to the moment when the player is signed in.
class AppStartFeature : public ecs::Feature {
public:
    explicit AppStartFeature(Contexts& contexts);
};

}  // namespace game
