#pragma once

namespace game::practice {

class Player;
class PracticeServer;

/// Experience, and what comes with a new level: a bonus and perhaps a new board.
void AddXp(PracticeServer& server, Player& player, int xp);

}  // namespace game::practice
