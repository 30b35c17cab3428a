#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Everything that the game knows of the player, the boards and the server's configuration.
class GameInfoFeatures : public ecs::Feature {
public:
    explicit GameInfoFeatures(Contexts& contexts);
};

}  // namespace game
