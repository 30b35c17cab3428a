#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "backend/MatchWinType.h"

namespace game::practice {

class Player;
class PracticeServer;

/// How a match ended for one of its players.
struct MatchResult {
    std::int64_t matchId = 0;
    int boardId = 0;
    /// The step of the challenge that it was played for; 0: none.
    int benchmarkId = 0;
    std::int64_t bet = 0;
    /// Won or lost.
    std::int64_t coins = 0;
    bool isWon = false;
    MatchWinType winType = MatchWinType::Normal;
    /// What the player has done.
    int hits = 0, blocks = 0, rolls = 0, offers = 0, acceptances = 0;
    std::vector<int> itemsUsed{};
};

/// Counts the match in all features, once the coins have changed hands. Returns the experience it brought.
int Finish(PracticeServer& server, Player& player, const MatchResult& result);

/// What a feature makes of a result, as long as it is on (empty: always). It stands beside the feature's answers.
class ResultPart {
public:
    ResultPart(std::string feature, std::function<void(PracticeServer&, Player&, const MatchResult&)> count);
};

}  // namespace game::practice
