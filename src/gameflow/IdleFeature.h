#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Ends the session of a player who hasn't touched anything for as long as the server allows, and notices when a store
/// or a login window covers the game.
class IdleFeature : public ecs::Feature {
public:
    explicit IdleFeature(Contexts& contexts);
};

}  // namespace game
