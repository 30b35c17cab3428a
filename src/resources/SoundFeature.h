#pragma once

#include <string>

#include "resources/GameSoundKey.h"

namespace game {

/// The name of the clip; empty for a key without one.
std::string GetSoundName(GameSoundKey key);

}  // namespace game
