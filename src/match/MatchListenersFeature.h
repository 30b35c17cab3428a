#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Tells the views of the match what has changed.
class MatchListenersFeature : public ecs::Feature {
public:
    explicit MatchListenersFeature(Contexts& contexts);
};

/// Asks for the icon of each board, and counts how far each side still has to go.
class BoardInfoFeature : public ecs::Feature {
public:
    explicit BoardInfoFeature(Contexts& contexts);
};

}  // namespace game
