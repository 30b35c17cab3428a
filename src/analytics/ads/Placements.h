#pragma once

namespace game {

class AdsContext;
struct PlacementComponent;

/// Where the lobby offers a video; null when the server doesn't want it to.
const PlacementComponent* LobbyPlacement(AdsContext& ads);

}  // namespace game
