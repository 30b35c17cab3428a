#pragma once

#include <vector>

#include "backend/records/Level.h"

namespace game::practice {

class PracticeServer;

/// All boards, in the order of the lobby.
std::vector<Level> Boards(const PracticeServer& server);
/// Refused when there is none.
Level BoardWithId(const PracticeServer& server, int id);

}  // namespace game::practice
