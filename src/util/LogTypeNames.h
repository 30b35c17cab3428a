#pragma once

#include "engine/Log.h"
#include "util/Enum.h"

namespace engine {

/// Lets the engine's log types be read and written by name, like the game's own enumerations.
const game::EnumType& EnumTypeOf(LogType);

}  // namespace engine
