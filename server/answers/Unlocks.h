#pragma once

#include <string>

namespace game::practice {

class Player;

/// Whether "quests" or "mini-games" are open: from a level on, or bought before.
bool IsUnlocked(Player& player, const std::string& feature);

}  // namespace game::practice
