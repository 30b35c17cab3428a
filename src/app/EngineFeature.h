#pragma once

#include <functional>

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Fits the scenes and the frame rate to the device.
class EngineFeature : public ecs::Feature {
public:
    EngineFeature(Contexts& contexts, std::function<void(int)> setFramesPerSecond);
};

}  // namespace game
