#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Connects to the server's hubs once the configuration is there, and hands on what they tell.
class SignalRInfoFeature : public ecs::Feature {
public:
    explicit SignalRInfoFeature(Contexts& contexts);
};

}  // namespace game
