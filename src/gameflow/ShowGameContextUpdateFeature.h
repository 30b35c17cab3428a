#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// What happens around the lobby: after the launch, when the player comes back, and at the end of a match.
///
/// To bring the player back, raise isBackToLobbyInProgress and then set the state Lobby.
class ShowGameContextUpdateFeature : public ecs::Feature {
public:
    explicit ShowGameContextUpdateFeature(Contexts& contexts);
};

}  // namespace game
