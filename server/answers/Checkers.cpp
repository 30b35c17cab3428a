/*
 * Rewards won matches with checkers: wins fill the present level, and reaching the next one pays
 * coins. The player's Checkers record holds the level and the wins on it. The config part lists
 * the collection for the client, while the result part counts a win, moves up when the level is
 * full and sends the new progress.
 */
#include "practice/Checkers.h"

#include "backend/records/Checker.h"
#include "backend/records/CheckerBenefit.h"
#include "backend/records/CheckersProgress.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/UserInfo.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "server/answers/Results.h"
#include "server/answers/Wallet.h"

namespace game::practice {

/// A checker for each level of the collection, in the order of their pictures.
constexpr const char* names[] = {"Inn",  "Orchard", "Quarry", "Harbour", "Mill",
                                 "Hive", "Abbey",   "Forge",  "Sky",     "Crown"};
constexpr int lastLevel = static_cast<int>(std::size(names));

/// What a level needs, and what reaching it brings.
static int WinsOn(int level) { return 2 + level; }
// Level 1 pays nothing, level 2 pays 500 and level 10 pays 2500.
static std::int64_t RewardOf(int level) { return level > 1 ? 250 * level : 0; }

/// Nothing comes after the last one: it is complete at once.
static CheckersProgress Show(const practice::Checkers& checkers) {
    const int wins = WinsOn(checkers.Level);
    return {wins, checkers.Level == lastLevel ? wins : checkers.Amount, checkers.Level};
}

static const ConfigPart config([](Call& call, ConfigSignature& config) {
    for (int level = 1; level <= lastLevel; ++level) {
        // Two levels share a value here: 1 and 2 get 1, 9 and 10 get 5.
        Checker checker{level, names[level - 1], (level + 1) / 2, {}};
        if (RewardOf(level))
            checker.Benefits.push_back({std::to_string(level), static_cast<float>(RewardOf(level)), "on reaching it",
                                        CheckerBenefitType::OneTimeReward});
        config.Checkers.push_back(std::move(checker));
    }
    // UserInfo must already exist when this part runs.
    config.UserInfo->CheckersProgress =
        std::make_shared<CheckersProgress>(Show(call.player->Get<practice::Checkers>()));
});

static const ResultPart collect("checkers", [](PracticeServer& server, Player& player, const MatchResult& result) {
    if (!result.isWon) return;
    auto& checkers = player.Get<practice::Checkers>();
    // The count stops at what the level needs, so on the last level it stays at 12.
    if (checkers.Amount < WinsOn(checkers.Level)) ++checkers.Amount;
    if (checkers.Amount == WinsOn(checkers.Level) && checkers.Level < lastLevel) {
        checkers = {checkers.Level + 1, 0};
        // Level is the new one by now: the third win on level 1 leads to level 2 and pays its 500.
        MoveCoins(player, RewardOf(checkers.Level));
    }
    server.hubs.Send(player, "PlayerHub", "UpdateCheckerProgress", Show(checkers));
});

}  // namespace game::practice
