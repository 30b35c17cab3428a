/*
 * Counts a finished match for a player and lets the player gamble with the coins of the last win.
 * Finish updates the record, runs the registered parts whose feature is on, and gives the
 * experience last. Parts enter the list through the constructor of ResultPart, from static objects
 * here and beside other features. One of them stores the last win, which the double or nothing
 * request reads and changes.
 */
#include "server/answers/Results.h"

#include <algorithm>
#include <vector>

#include "backend/records/DoubleOrNothingResult.h"
#include "backend/records/WalletData.h"
#include "backend/requests/DoubleOrNothingRequest.h"
#include "practice/LastWin.h"
#include "practice/Record.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Experience.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"

namespace game::practice {

constexpr std::size_t rememberedGames = 10;

using CountMatch = std::function<void(PracticeServer&, Player&, const MatchResult&)>;

/// With the features they belong to.
static std::vector<std::pair<std::string, CountMatch>>& Parts() {
    // Static objects of different files are built in no fixed order. Inside the function, the list
    // exists as soon as the first part asks for it.
    static std::vector<std::pair<std::string, CountMatch>> parts;
    return parts;
}

// For the same reason the order of parts from different files is open, so a part must not count on
// another having run.
ResultPart::ResultPart(std::string feature, CountMatch count) {
    Parts().emplace_back(std::move(feature), std::move(count));
}

static void CountRecord(Player& player, const MatchResult& result) {
    auto& record = player.Get<practice::Record>();
    ++(result.isWon ? record.Wins : record.Losses);
    record.Streak = result.isWon ? record.Streak + 1 : 0;
    record.BestStreak = std::max(record.BestStreak, record.Streak);
    // A lost match also carries its coins as a number, so only wins may count here.
    if (result.isWon) record.BiggestWin = std::max(record.BiggestWin, result.coins);
    record.LastBet = result.bet;
    record.AllBets += result.bet;
    record.LastGames.push_back(result.isWon);
    if (record.LastGames.size() > rememberedGames) record.LastGames.erase(record.LastGames.begin());
}

int Finish(PracticeServer& server, Player& player, const MatchResult& result) {
    // The others read it.
    CountRecord(player, result);
    for (const auto& [feature, count] : Parts())
        if (feature.empty() || IsOn(server, feature)) count(server, player, result);
    // A loss brings 20, a win of type 1 brings 50. The values of MatchWinType enter the sum, so
    // renumbering them changes the experience.
    const int xp = !result.isWon ? 20 : 40 + 10 * static_cast<int>(result.winType);
    AddXp(server, player, xp);
    return xp;
}

// A loss clears the entry, so only the very last match can be gambled on.
static const ResultPart lastWin("", [](PracticeServer&, Player& player, const MatchResult& result) {
    player.Get<LastWin>() = result.isWon ? LastWin{result.matchId, result.coins} : LastWin();
});

/// The coins of the last win are at stake; each further win doubles them.
static const Answer<DoubleOrNothingRequest> again([](Call& call, const DoubleOrNothingRequest& request) {
    auto& last = call.player->Get<LastWin>();
    if (!last.Coins || last.MatchId != request.MatchId) throw Refusal(403);
    // Whoever has spent the coins since can't lose them any more, and so may not win either.
    if (WalletOf(*call.player).Coins < last.Coins) throw Refusal(402);
    const std::optional<int> ordered = call.server.chance.Ordered("gambles");
    const bool isWon = ordered ? *ordered : call.server.chance.Below(2);
    MoveCoins(*call.player, isWon ? last.Coins : -last.Coins);
    // After a win of 100, a won gamble pays 100 and puts 200 at stake; the next pays 200 and makes
    // it 400. A loss then takes the 400, and a stake of 0 is refused by the first check above.
    last.Coins = isWon ? 2 * last.Coins : 0;
    return DoubleOrNothingResult{isWon};
});

}  // namespace game::practice
