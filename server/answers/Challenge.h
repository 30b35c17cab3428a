#pragma once

#include "backend/records/Level.h"

namespace game::practice {

class Player;
class PracticeServer;

/// The board of the step that the player stands on. Refused for any other.
Level ChallengeBoard(PracticeServer& server, Player& player, int challengeId, int benchmarkId);
/// With three cards or more, at the card table of this step.
void WinBy21(Player& player, int benchmarkId);

}  // namespace game::practice
