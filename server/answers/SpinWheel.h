#pragma once

namespace game::practice {

class Player;

/// Once a day.
bool HasFreeSpin(Player& player);

}  // namespace game::practice
