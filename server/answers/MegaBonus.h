#pragma once

namespace game::practice {

class Player;
class PracticeServer;

/// How long the next free coins take.
void ShowMegaBonus(PracticeServer& server, Player& player);

}  // namespace game::practice
