#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Fills the screen with the game when somebody wants it, and tells everybody when the window does.
class FullscreenFeature : public ecs::Feature {
public:
    explicit FullscreenFeature(Contexts& contexts);
};

}  // namespace game
