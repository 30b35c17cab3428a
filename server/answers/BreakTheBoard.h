#pragma once

namespace game::practice {

class Player;
class PracticeServer;

/// Checkers that the player has sent to the bar bring points while the match goes on.
void CountHits(PracticeServer& server, Player& player, int board, int hits);

}  // namespace game::practice
