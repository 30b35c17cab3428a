#pragma once

#include <functional>
#include <string>

#include "gameflow/ExtraModule.h"

/// Events with a scene of their own, over the lobby.
namespace ecs {
class Feature;
}

namespace game {

class Contexts;
class GameFlowContext;

/// From the lobby only, and not while the player is on the way into a module or out of one: then nothing happens and
/// the answer is false.
bool EnterModule(GameFlowContext& gameFlow, ExtraModule module);
/// Back to the lobby. Who asks while the module is still being entered leaves as soon as it is there.
void LeaveModule(GameFlowContext& gameFlow, ExtraModule module);

/// A rule for when the player waits until the module has asked the server how it stands: before its scene comes, and
/// when it is gone.
void OnModuleRefresh(ecs::Feature& feature, const std::string& name, GameFlowContext& gameFlow, ExtraModule module,
                     std::function<void()> refresh);
/// The server has answered, or it doesn't. While nobody waits, nothing happens.
void EndModuleRefresh(Contexts& contexts, ExtraModule module, bool isAnswered);

}  // namespace game
