#pragma once

#include <cstdint>

#include "backend/records/MatchingSettings.h"

namespace game::practice {

class Player;
class PracticeServer;

/// Whose practice::Invitation has the code; null when there is none or its player has gone.
Player* WithInvitation(PracticeServer& server, int code);
/// The innkeeper always has a board ready for a friend.
constexpr int innkeeper = 1, codeOfInnkeeper = 246'810;

/// A player's or that of one of the folk; 0 when the invitation isn't open.
std::int64_t HostOf(PracticeServer& server, int code);
/// What the host has chosen to play for; the usual without a choice.
MatchingSettings TermsOf(PracticeServer& server, std::int64_t host);

}  // namespace game::practice
