#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Announces a board that the player's level has opened, as soon as the lobby is quiet.
class BoardUnlockFeature final : public ecs::Feature {
public:
    explicit BoardUnlockFeature(Contexts& contexts);
};

}  // namespace game
