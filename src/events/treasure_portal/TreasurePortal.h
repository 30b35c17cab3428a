#pragma once

#include "gameflow/ActionSource.h"

/// The portal, as the rest of the game knows it.
namespace game {

class Contexts;
class TreasurePortalContext;
class TreasurePortalEntity;

/// How the event stands, on one entity. Null without an event.
TreasurePortalEntity* TryGetConfig(TreasurePortalContext& portal);

/// From the lobby, while it is open to the player. What the lobby still had to show is left out.
void EnterTreasurePortal(Contexts& contexts, ActionSource source);

}  // namespace game
