#pragma once

#include "backend/records/Level.h"

namespace game::practice {

class Player;
class PracticeServer;

/// The board of the step that the player stands on. Refused for any other.
Level ChallengeBoard(PracticeServer& server, Player& player, int challengeId, int benchmarkId);

}  // namespace game::practice
