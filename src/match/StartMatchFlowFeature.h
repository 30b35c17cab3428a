#pragma once

#include "ecs/Systems.h"
#include "util/TimeSpan.h"

namespace game {

class Contexts;

/// From the match that was found to the board with its checkers, step by step (StartMatchFlow).
class StartMatchFlowFeature : public ecs::Feature {
public:
    explicit StartMatchFlowFeature(Contexts& contexts);
};

/// Tells who starts.
class StarterPopupFeature : public ecs::Feature {
public:
    explicit StarterPopupFeature(Contexts& contexts);
};

/// In their first match players have as much time for a move as the configuration says.
class FirstTimeUxFeature : public ecs::Feature {
public:
    explicit FirstTimeUxFeature(Contexts& contexts);

private:
    /// Of the board itself.
    TimeSpan _timeForMove;
};

}  // namespace game
