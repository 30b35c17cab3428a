#include "challenge/ChallengeState.h"

#include "contexts/Challenge.h"

namespace game {

bool IsChallengeActive(ChallengeContext& challenge) {
    return challenge.hasChallengeConfig() && !challenge.challengeConfig().Status.empty() &&
           !challenge.challengeConfig().IsEnded && challenge.hasChallengeTimer() &&
           challenge.challengeTimer().RemainingTime >= 1;
}

}  // namespace game
