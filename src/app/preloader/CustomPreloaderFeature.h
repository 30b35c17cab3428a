#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// The server may have a picture of its own shown while the game starts. It is downloaded once and kept on the device.
class CustomPreloaderFeature : public ecs::Feature {
public:
    explicit CustomPreloaderFeature(Contexts& contexts);
};

}  // namespace game
