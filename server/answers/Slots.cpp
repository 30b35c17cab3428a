/*
 * Runs the slot machine from the player's stored state: a spin is paid from the purse or taken
 * from the free spins, then rolled, priced line by line and credited. The configuration for the
 * client is built from the same tables that price a spin, so what is shown and what is paid agree.
 * The nine cells lie row by row, with the cell of a row and a reel at 3 * row + reel.
 */
#include "server/answers/Slots.h"

#include <algorithm>

#include "backend/records/Slot.h"
#include "backend/records/SlotsConfig.h"
#include "backend/records/SlotsLine.h"
#include "backend/records/SlotsResult.h"
#include "backend/requests/LoadSlotsMiniGameConfigRequest.h"
#include "backend/requests/SpinSlotsRequest.h"
#include "practice/Slots.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Wallet.h"

namespace game::practice {

/// Times the bet on a line, for symbols 1 to 7: three alike, or only the first two. About 90 percent come back.
constexpr int threeAlike[] = {100, 50, 30, 20, 15, 10, 5};
// Both tables are indexed by symbol - 1: symbol 3 gives 30 times the bet for three alike and 3
// times for two.
constexpr int twoAlike[] = {5, 4, 3, 2, 2, 1, 1};
constexpr int symbols = 7, scatter = 8, cellsPerScatter = 24;
constexpr int spinsOfScatters = 10;
/// From so many times the bet on it a line is a big one.
constexpr int bigWin = 30;

/// The row of each reel, from 0.
constexpr int lines[][3] = {{0, 0, 0}, {2, 2, 2}, {1, 1, 1}, {0, 1, 2}, {2, 1, 0},
                            {0, 1, 0}, {1, 2, 1}, {1, 0, 1}, {2, 1, 2}};
constexpr int lineCount = static_cast<int>(std::size(lines));

static const Answer<LoadSlotsMiniGameConfigRequest> config([](Call& call, const LoadSlotsMiniGameConfigRequest&) {
    SlotsConfig config;
    config.MinBetPercent = 1;
    config.MaxBetPercent = 50;
    config.DefaultBetPercent = 1;
    config.StepPercent = 5;
    config.MinBetAbsolute = 10;
    config.FreeSpins = call.player->Get<practice::Slots>().FreeSpins;
    config.Scatters = spinsOfScatters;
    config.AutoSpins = 10;
    config.Lines = lineCount;
    for (int i = 0; i < symbols; ++i)
        config.Slots.push_back({i + 1, 1, static_cast<float>(twoAlike[i]), static_cast<float>(threeAlike[i])});
    config.Slots.push_back({scatter, 2, 0, 0});
    return config;
});

// An ordered symbol takes precedence. Otherwise one outcome in 24 is the scatter, and the other 23
// lead to a second draw from 1 to 7.
static int Symbol(Chance& chance) {
    if (const std::optional<int> symbol = chance.Ordered("reels")) return *symbol;
    return chance.Below(cellsPerScatter) ? 1 + chance.Below(symbols) : scatter;
}

static std::vector<int> Roll(Chance& chance) {
    std::vector<int> matrix(9);
    for (int& cell : matrix) cell = Symbol(chance);
    return matrix;
}

// Counts from the left reel: 5, 5, 2 pays twoAlike[4], which is 2, while 2, 5, 5 pays nothing. The
// scatter has to leave before the tables are read, since index 7 lies past their end.
static int PayOf(const std::vector<int>& matrix, const int (&rows)[3]) {
    const int first = matrix[3 * rows[0]], second = matrix[3 * rows[1] + 1], third = matrix[3 * rows[2] + 2];
    if (first == scatter || first != second) return 0;
    return first == third ? threeAlike[first - 1] : twoAlike[first - 1];
}

static bool HasScatters(const std::vector<int>& matrix) {
    for (int reel = 0; reel < 3; ++reel)
        if (matrix[reel] != scatter && matrix[reel + 3] != scatter && matrix[reel + 6] != scatter) return false;
    return true;
}

// Takes no coins and gives none, that is up to the caller, who must also keep played within
// lineCount.
SlotsResult SpinReels(Chance& chance, std::int64_t bet, int played) {
    SlotsResult result;
    result.Matrix = Roll(chance);
    result.ScattersWin = HasScatters(result.Matrix);
    for (int line = 0; line < played; ++line) {
        const int pay = PayOf(result.Matrix, lines[line]);
        if (!pay) continue;
        result.WinAmount += bet * pay;
        result.Lines.push_back({line + 1, pay >= bigWin ? 2 : 1});
    }
    // The client goes by the last one.
    std::ranges::stable_sort(result.Lines, {}, &SlotsLine::Type);
    return result;
}

static const Answer<SpinSlotsRequest> spin([](Call& call, const SpinSlotsRequest& request) {
    auto& slots = call.player->Get<practice::Slots>();
    // A free spin repeats the bet and the lines of the last paid one and ignores those in the
    // request, so only a paid spin checks them.
    if (slots.FreeSpins) {
        --slots.FreeSpins;
    } else {
        if (request.Bet < 1 || request.Lines < 1 || request.Lines > lineCount) throw Refusal(400);
        slots.Bet = request.Bet;
        slots.Lines = request.Lines;
        // The bet is for each line: 10 coins on 3 lines cost 30.
        for (int line = 0; line < slots.Lines; ++line) MoveCoins(*call.player, -slots.Bet);
    }
    const SlotsResult result = SpinReels(call.server.chance, slots.Bet, slots.Lines);
    if (result.ScattersWin) slots.FreeSpins += spinsOfScatters;
    MoveCoins(*call.player, result.WinAmount);
    return result;
});

}  // namespace game::practice
