/*
 * Takes bets on a small roulette wheel, draws a number and pays. Bets are checked against two
 * tables, one of fixed sets and one of how many numbers a type covers. The stakes are taken first;
 * Settle then works out what comes back, and it is paid in one sum.
 */
#include "server/answers/Roulette.h"

#include <algorithm>
#include <map>

#include "backend/records/BetData.h"
#include "backend/records/RouletteConfigData.h"
#include "backend/records/RouletteGameStateData.h"
#include "backend/requests/RouletteConfigRequest.h"
#include "backend/requests/RoulettePlayRequest.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Wallet.h"

namespace game::practice {

using Numbers = std::vector<int>;

/// The wheel has a zero and twelve numbers.
constexpr int highestNumber = 12;

/// Bets outside the numbers, of which half comes back on zero.
static const std::multimap<std::string, Numbers> outside{
    {"HalfDozen", {1, 2, 3, 4, 5, 6}}, {"HalfDozen", {4, 5, 6, 7, 8, 9}}, {"HalfDozen", {7, 8, 9, 10, 11, 12}},
    {"Column", {3, 6, 9, 12}},         {"Column", {2, 5, 8, 11}},         {"Column", {1, 4, 7, 10}},
    {"Even", {2, 4, 6, 8, 10, 12}},    {"Odd", {1, 3, 5, 7, 9, 11}},      {"Red", {1, 3, 5, 8, 10, 12}},
    {"Black", {2, 4, 6, 7, 9, 11}},
};
static const std::map<std::string, std::size_t> inside{{"Straight", 1}, {"Split", 2}, {"Threeline", 3}, {"Corner", 4}};

// The numbers have to match a listed set in full and in the same order, as whole vectors are
// compared. One type may have several sets, such as the three columns.
static bool IsOutside(const BetData& bet) {
    const auto [begin, end] = outside.equal_range(bet.Type);
    return std::any_of(begin, end, [&](const auto& each) { return each.second == bet.Numbers; });
}

// The numbers must rise strictly: adjacent_find looks for a pair whose left number is not smaller,
// so {3, 3} and {5, 2} both fail. Zero is allowed here.
static bool IsInside(const BetData& bet) {
    const auto count = inside.find(bet.Type);
    return count != inside.end() && count->second == bet.Numbers.size() &&
           std::ranges::all_of(bet.Numbers, [](int number) { return number >= 0 && number <= highestNumber; }) &&
           std::ranges::adjacent_find(bet.Numbers, std::greater_equal()) == bet.Numbers.end();
}

static const Answer<RouletteConfigRequest> config([](Call&, const RouletteConfigRequest&) {
    return RouletteConfigData{1, 100, 11, 10, 10};
});

// A win includes the stake: 10 on one number bring 10 * 12 / 1 = 120, on a column 10 * 12 / 4 =
// 30. The permitted sizes 1, 2, 3, 4 and 6 divide 12, so nothing is rounded. On zero, 10 on Even
// give back 5, and 5 give back 2. A bet without numbers never reaches the division.
RouletteGameStateData Settle(int number, const std::vector<BetData>& bets) {
    RouletteGameStateData state{number, 0, 0};
    for (const BetData& bet : bets) {
        if (std::ranges::count(bet.Numbers, number))
            state.WinAmount += bet.BetSize * highestNumber / static_cast<int>(bet.Numbers.size());
        else if (!number && IsOutside(bet))
            state.RefundAmount += bet.BetSize / 2;
    }
    return state;
}

static const Answer<RoulettePlayRequest> play([](Call& call, const RoulettePlayRequest& request) {
    if (request.Bets.empty()) throw Refusal(400);
    for (const BetData& bet : request.Bets) {
        // A negative stake would turn the payment below into a gift.
        if (bet.BetSize < 1 || (!IsInside(bet) && !IsOutside(bet))) throw Refusal(400);
        MoveCoins(*call.player, -bet.BetSize);
    }
    // An ordered number goes before chance; otherwise 0 to 12 is drawn.
    const std::optional<int> number = call.server.chance.Ordered("number");
    const RouletteGameStateData state =
        Settle(number ? *number : call.server.chance.Below(highestNumber + 1), request.Bets);
    MoveCoins(*call.player, state.WinAmount + state.RefundAmount);
    return state;
});

}  // namespace game::practice
