#pragma once

#include <string>

namespace game::practice {

class Player;
class PracticeServer;

/// Whether "quests" or "mini-games" are open: from a level on, or bought before.
bool IsUnlocked(Player& player, const std::string& feature);
/// Tells players what their new level opens.
void UnlockAtLevelUp(const PracticeServer& server, Player& player);

}  // namespace game::practice
