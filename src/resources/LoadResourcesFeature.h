#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Loads the card and the badge of each board of the lobby, and what is missing again whenever the player comes back or
/// the connection does.
class LoadResourcesFeature : public ecs::Feature {
public:
    explicit LoadResourcesFeature(Contexts& contexts);
};

}  // namespace game
