#pragma once

#include <string>

namespace game::practice {

class Player;

/// Whether the player has a coupon that opens the board.
bool CanPlayWith(Player& player, const std::string& couponId, int boardId);

}  // namespace game::practice
