#pragma once

#include <cstdint>

namespace game::practice {

class Player;
class PracticeServer;

/// A sale that celebrates the player's new level.
void OfferAtLevelUp(PracticeServer& server, Player& player);

/// What the sales that the player can go to give for that price at most. The store gives as much: its product is called
/// "coins.9000".
std::int64_t CoinsOnSale(const PracticeServer& server, Player& player, float dollars);

}  // namespace game::practice
