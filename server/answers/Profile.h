#pragma once

#include <cstdint>

#include "backend/records/PlayerData.h"
#include "backend/records/UserDetails.h"

namespace game::practice {

class Player;
class PracticeServer;

/// They have the ids 1 to 16; 1 is the innkeeper.
constexpr int folkOfTheInn = 16;

/// Gives a new player a name and a face.
void Introduce(Player& player);
/// What a player or one of the folk has in the purse.
std::int64_t CoinsOf(PracticeServer& server, std::int64_t id);
/// What anybody may see of a player, or of one of the inn's folk. Refused when there is nobody with that id.
UserDetails DetailsOf(PracticeServer& server, std::int64_t id);
/// The same, as it is shown to a rival.
PlayerData RivalWithId(PracticeServer& server, std::int64_t id);

}  // namespace game::practice
