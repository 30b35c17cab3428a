#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Shows how much time the side that moves has left by the server's clock, and ticks when it gets short.
class GameTimerFeature : public ecs::Feature {
public:
    explicit GameTimerFeature(Contexts& contexts);
};

/// Only the server ends a match: when the time is up, the game waits for it.
class MatchSynchronizeFeature : public ecs::Feature {
public:
    explicit MatchSynchronizeFeature(Contexts& contexts);
};

}  // namespace game
