#pragma once

#include <string>

#include "backend/records/MatchingSettings.h"

namespace game::practice {

class Player;
class PracticeServer;

/// Whose practice::Invitation has the code; null when there is none or its player has gone.
Player* WithInvitation(PracticeServer& server, int code);
/// The innkeeper always has a board ready for a friend.
constexpr int innkeeper = 1, codeOfInnkeeper = 246'810;

/// What friends play for, by the ids that the client has chosen; without one it is the usual.
MatchingSettings FriendlyMatch(const std::string& betId, const std::string& timerId);

}  // namespace game::practice
