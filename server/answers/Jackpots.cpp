/*
 * Works out the jackpots of two boards from the clock instead of storing their sums. An amount is
 * the board's start plus its increase for every second since the day began or since the last win,
 * whichever is later, so recording a win is what resets it. Wins come from match results or from
 * the command, and both go through Win, which pays, records and announces them.
 */
#include "server/answers/Jackpots.h"

#include <algorithm>

#include "backend/records/EventsUpdate.h"
#include "backend/records/JackpotWinSystemUpdate.h"
#include "practice/Jackpots.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Profile.h"
#include "server/answers/Results.h"
#include "server/answers/Wallet.h"

namespace game::practice {

namespace {

struct Jackpot {
    int board;
    std::int64_t start;
    /// Coins a second, all day long.
    int increase;
};

}  // namespace

constexpr Jackpot jackpots[] = {{8, 100'000, 5}, {10, 5'000, 1}};
/// One win in so many, on the average.
constexpr int winsForOne = 20;
/// In which clients hear that a new day has begun; until then they keep the jackpots of the last one.
constexpr int secondsToHear = 60;

/// Since anybody has won it, at most since the day began.
static std::int64_t SecondsOf(const PracticeServer& server, int boardId) {
    // Counting from the day's first second at the earliest lets a jackpot fall back to its start
    // with each new day, won or not.
    std::int64_t last = Today() * secondsOfDay;
    for (Player* player : server.players.All())
        for (const practice::JackpotWin& win : player->Get<practice::Jackpots>().Wins)
            if (win.BoardId == boardId) last = std::max(last, win.Time);
    return Now() - last;
}

JackpotInfo JackpotOf(const PracticeServer& server, int boardId) {
    const auto jackpot = std::ranges::find(jackpots, boardId, &Jackpot::board);
    if (jackpot == std::end(jackpots)) return {};
    // An hour after its last win of the day, board 10 stands at 5'000 + 3'600 = 8'600. The last
    // field is what a whole day without a win would reach, for board 8 100'000 + 5 * 86'400 =
    // 532'000.
    return {std::to_string(boardId),
            jackpot->start,
            jackpot->start + jackpot->increase * SecondsOf(server, boardId),
            static_cast<int>(SecondsLeftToday()) + secondsToHear,
            jackpot->increase,
            jackpot->start + jackpot->increase * secondsOfDay};
}

/// Everybody hears of it, and the jackpot begins anew.
static void Win(PracticeServer& server, std::int64_t winnerId, int boardId) {
    // This must be read before the win is recorded below; afterwards SecondsOf would count from
    // now, and the amount would be back at its start.
    const JackpotInfo jackpot = JackpotOf(server, boardId);
    if (jackpot.Id.empty()) throw std::runtime_error("This board has no jackpot.");
    const UserDetails winner = DetailsOf(server, winnerId);
    const JackpotWinSystemUpdate news{
        winnerId, winner.Name, winner.AvatarUrl, boardId, jackpot.Amount, true, static_cast<unsigned>(boardId)};
    if (Player* player = server.players.Find(winnerId)) {
        MoveCoins(*player, jackpot.Amount);
        ShowWallet(server, *player);
    }
    for (Player* each : server.players.All()) {
        each->Get<practice::Jackpots>().Wins.push_back({boardId, Now()});
        server.hubs.Send(*each, "PlayerHub", "JackpotWin", news);
    }
}

static const ResultPart win("locationjackpot", [](PracticeServer& server, Player& player, const MatchResult& result) {
    const bool isThere = !JackpotOf(server, result.boardId).Id.empty();
    // Chance is asked last, so lost matches and boards without a jackpot draw nothing from it.
    if (isThere && result.isWon && !server.chance.Below(winsForOne)) Win(server, player.id(), result.boardId);
});

static const TimePart newDay("locationjackpot", [](PracticeServer&, Player& player) {
    std::int64_t& day = player.Get<practice::Jackpots>().Day;
    // A Day of 0 has never been set, so there is no change of day to tell of yet.
    if (day && day != Today()) player.Get<EventsUpdate>().UpdL = true;
    day = Today();
});

static const Command winNow("jackpot 10 1000", "whoever has that number wins the board's jackpot; 1 is the innkeeper",
                            [](PracticeServer& server, const Command::Words& words) {
                                Win(server, std::stoll(words.at(1)), std::stoi(words[0]));
                            });

}  // namespace game::practice
