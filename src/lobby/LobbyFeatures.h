#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// What the lobby's screen shows, and which board it puts before the player.
class LobbyFeatures final : public ecs::Feature {
public:
    explicit LobbyFeatures(Contexts& contexts);
};

}  // namespace game
