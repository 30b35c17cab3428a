#pragma once

#include <string>

#include "analytics/GameEventType.h"

namespace game {

class BIContext;
class BIEntity;

/// Technical milestones, for whoever watches the game while it runs. Each stays for a frame and is sent nowhere. Null
/// when the server has no use for events of that type.
BIEntity* NoteGameEvent(BIContext& events, GameEventType type, const std::string& item = "");

}  // namespace game
