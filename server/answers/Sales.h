#pragma once

namespace game::practice {

class Player;
class PracticeServer;

/// A sale that celebrates the player's new level.
void OfferAtLevelUp(PracticeServer& server, Player& player);

}  // namespace game::practice
