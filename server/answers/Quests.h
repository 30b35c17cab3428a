#pragma once

namespace game::practice {

class Player;
class PracticeServer;

/// Whether a reward waits for the player, whichever quests there are.
bool HasQuestToCollect(PracticeServer& server, Player& player);

}  // namespace game::practice
