#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// From the arrival of the server's configuration until the lobby opens.
class PreloaderFeature : public ecs::Feature {
public:
    explicit PreloaderFeature(Contexts& contexts);
};

}  // namespace game
