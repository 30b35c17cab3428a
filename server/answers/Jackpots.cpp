#include "server/answers/Jackpots.h"

#include <algorithm>

#include "backend/records/JackpotWinSystemUpdate.h"
#include "practice/Jackpots.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Profile.h"
#include "server/answers/Results.h"
#include "server/answers/Wallet.h"

namespace game::practice {

namespace {

struct Jackpot {
    int board;
    std::int64_t start, max;
    /// Coins a second.
    int increase;
};

}  // namespace

constexpr Jackpot jackpots[] = {{8, 100'000, 500'000, 2}, {10, 5'000, 50'000, 1}};
/// One win in so many, on the average.
constexpr int winsForOne = 20;

/// Since anybody has won it, at most since the week began.
static std::int64_t SecondsOf(const PracticeServer& server, int boardId) {
    std::int64_t last = Now() - (secondsOfWeek - SecondsLeftThisWeek());
    for (Player* player : server.players.All())
        for (const practice::JackpotWin& win : player->Get<practice::Jackpots>().Wins)
            if (win.BoardId == boardId) last = std::max(last, win.Time);
    return Now() - last;
}

JackpotInfo JackpotOf(const PracticeServer& server, int boardId) {
    const auto jackpot = std::ranges::find(jackpots, boardId, &Jackpot::board);
    if (jackpot == std::end(jackpots)) return {};
    return {std::to_string(boardId),
            jackpot->start,
            std::min(jackpot->max, jackpot->start + jackpot->increase * SecondsOf(server, boardId)),
            static_cast<int>(SecondsLeftThisWeek()),
            jackpot->increase,
            jackpot->max};
}

static const ResultPart win("locationjackpot", [](PracticeServer& server, Player& player, const MatchResult& result) {
    const JackpotInfo jackpot = JackpotOf(server, result.boardId);
    if (jackpot.Id.empty() || !result.isWon || server.chance.Below(winsForOne)) return;
    MoveCoins(player, jackpot.Amount);
    player.Get<practice::Jackpots>().Wins.push_back({result.boardId, Now()});
    const UserDetails winner = DetailsOf(server, player.id());
    const JackpotWinSystemUpdate news{player.id(),
                                      winner.Name,
                                      winner.AvatarUrl,
                                      result.boardId,
                                      jackpot.Amount,
                                      true,
                                      static_cast<unsigned>(result.boardId)};
    for (const Player* each : server.players.All()) server.hubs.Send(*each, "PlayerHub", "JackpotWin", news);
});

}  // namespace game::practice
