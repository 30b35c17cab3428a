#pragma once

#include <span>
#include <string>

namespace ecs {
class Context;
}

namespace game {

/// All entities of the contexts as JSON, for testers. Tokens stay hidden.
std::string DumpContexts(std::span<ecs::Context* const> contexts);

}  // namespace game
