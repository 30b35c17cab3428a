#pragma once

#include <string>

namespace game::practice {

class Player;
class PracticeServer;

/// From which level on "quests" or "mini-games" are open: at once for those who have bought them.
int LevelToUnlock(Player& player, const std::string& feature);
bool IsUnlocked(Player& player, const std::string& feature);
/// Tells players what their new level opens.
void UnlockAtLevelUp(const PracticeServer& server, Player& player);

}  // namespace game::practice
