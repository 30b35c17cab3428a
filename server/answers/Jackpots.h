#pragma once

#include "backend/records/JackpotInfo.h"

namespace game::practice {

class PracticeServer;

/// As it stands now; without an id where the board has none.
JackpotInfo JackpotOf(const PracticeServer& server, int boardId);

}  // namespace game::practice
