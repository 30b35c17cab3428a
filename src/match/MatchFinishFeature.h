#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Takes the match off the table when the game leaves it, or when the opponent does.
class GameplayCleanupFeature : public ecs::Feature {
public:
    explicit GameplayCleanupFeature(Contexts& contexts);
};

class OpponentLeftFeature : public ecs::Feature {
public:
    explicit OpponentLeftFeature(Contexts& contexts);
};

/// Tells the server when the player looks away, comes back or closes the game.
class ActivityReportFeature : public ecs::Feature {
public:
    explicit ActivityReportFeature(Contexts& contexts);
};

/// From the resignation or the server's last word to the result on the screen.
class MatchFinishFeature : public ecs::Feature {
public:
    explicit MatchFinishFeature(Contexts& contexts);
};

/// Comes last in a match.
class DestroyEntitiesGameplaySystem : public ecs::NextFrameCleanupSystem {
public:
    explicit DestroyEntitiesGameplaySystem(Contexts& contexts);
};

}  // namespace game
