/*
 * Tells whether the table in the config belongs to a challenge, and whether that challenge is of
 * the kind won with 21 points.
 */
#include "minigames/casino/CasinoTable.h"

#include "contexts/BlackjackCasino.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "gameinfo/LevelInfos.h"

namespace game {

bool IsInChallengeLocation(Contexts& contexts) {
    BlackjackCasinoContext& casino = contexts.blackjackCasino();
    // No config, or a level that can't be found, counts as an ordinary table.
    if (!casino.hasBlackJackConfig()) return false;
    const GameInfoEntity* level = GetLevelInfo(contexts.gameInfo(), casino.blackJackConfig().LevelId);
    return level && level->levelInfo().IsChallenge;
}

bool IsInChallengeWinBy21Location(Contexts& contexts) {
    constexpr int winBy21 = 8;
    ChallengeContext& challenge = contexts.challenge();
    // The table is checked first, since a challenge config may exist while the player sits
    // elsewhere.
    return IsInChallengeLocation(contexts) && challenge.hasChallengeConfig() &&
           challenge.challengeConfig().TypeId == winBy21;
}

}  // namespace game
