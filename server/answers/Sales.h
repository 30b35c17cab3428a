#pragma once

#include <cstdint>

namespace game::practice {

class Player;
class PracticeServer;

/// A sale that celebrates the player's new level.
void OfferAtLevelUp(PracticeServer& server, Player& player);

/// What the sale for empty purses gives for that price, 0 while there is none. The store gives as much: its product is
/// called "coins.9000".
std::int64_t CoinsOnSale(const PracticeServer& server, Player& player, float dollars);

}  // namespace game::practice
