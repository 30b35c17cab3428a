#pragma once

#include "gameflow/ExtraModule.h"

/// Events with a scene of their own, over the lobby.
namespace game {

class GameFlowContext;

/// From the lobby only, and not while the player is on the way into one or out of it: then nothing happens and the
/// answer is false.
bool EnterModule(GameFlowContext& gameFlow, ExtraModule module);
/// Back to the lobby. Who asks while the module is still being entered leaves as soon as it is there.
void LeaveModule(GameFlowContext& gameFlow, ExtraModule module);

}  // namespace game
