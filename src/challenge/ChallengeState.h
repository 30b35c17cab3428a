#pragma once

namespace game {

class ChallengeContext;

/// There is a challenge, and time is left for it.
bool IsChallengeActive(ChallengeContext& challenge);

}  // namespace game
