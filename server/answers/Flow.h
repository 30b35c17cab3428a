#pragma once

#include <string>

namespace game::practice {

class Player;

/// The inn would like something of the player: a look at an offer, a rating, a sign-in. The next time in the lobby this
/// step shows it, if it is the moment for it; if not, the wish is forgotten, for its reason will come again.
void Wish(Player& player, const std::string& step);

/// It belongs to the game alone: there are no wishes yet.
bool IsFirstEvening(Player& player);

/// No wishes for so many matches.
void LeaveInPeace(Player& player, int matches);

}  // namespace game::practice
