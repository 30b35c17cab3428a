#pragma once

#include <vector>

#include "backend/records/PodiumIndicationData.h"

namespace game::practice {

class Player;

/// What the player has achieved on a board; nothing where there is nothing to achieve.
std::vector<PodiumIndicationData> PodiumOf(Player& player, int boardId);

}  // namespace game::practice
