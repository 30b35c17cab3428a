#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Turns what the player tries (PassAttempt) into passes, and moves the checkers for both sides.
class PassAttemptFeature : public ecs::Feature {
public:
    explicit PassAttemptFeature(Contexts& contexts);
};

/// Finds the legal passes of each new step.
class ActionHandleFeature : public ecs::Feature {
public:
    explicit ActionHandleFeature(Contexts& contexts);
};

/// Shows the player which checkers can go, and where to.
class HighlightPointsFeature : public ecs::Feature {
public:
    explicit HighlightPointsFeature(Contexts& contexts);
};

class NoAvailableMovesPopupFeature : public ecs::Feature {
public:
    explicit NoAvailableMovesPopupFeature(Contexts& contexts);
};

/// Remembers where each point lies on the screen.
class PointsMovementFeature : public ecs::Feature {
public:
    explicit PointsMovementFeature(Contexts& contexts);
};

}  // namespace game
