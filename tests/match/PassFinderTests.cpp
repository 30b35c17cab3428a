/*
 * Checks the pass finder against a second, slower telling of the rules on many random boards. Each
 * board is turned into what the side to move sees, so one set of helpers serves both directions.
 * FindWays answers for GetAvailablePasses and FindEnds for GetPlays, and both lean on MostDice,
 * since a move is allowed only if as many dice as possible still get used. A few fixed positions
 * then pin down the order of the passes, hits and the check of boards from outside.
 */
#include "match/PassFinder.h"

#include <gmock/gmock.h>

#include <array>
#include <random>
#include <set>
#include <tuple>

using testing::ElementsAre;
using testing::Pair;

namespace game {
namespace {

constexpr auto player = GameplayPlayerType::Player, opponent = GameplayPlayerType::Opponent;

/// The rules once more, told as plainly as can be and found by trying everything. The side to move goes up from its bar
/// (0) to its tray (25); places hold its checkers or, below zero, those of the other side.
using Places = std::array<int, 26>;
using Dice = std::vector<int>;
using Way = std::tuple<int, int, Dice>;  // from, to, dice used

// Takes out one die of that value, so {3, 3, 3, 3} keeps three. The die must be there, for erasing
// at the end of a vector is undefined.
Dice Without(Dice dice, int die) {
    dice.erase(std::ranges::find(dice, die));
    return dice;
}

bool MayMove(const Places& places, int from, int die) {
    // While a checker is on the bar, no other may move.
    if (places[from] <= 0 || (places[0] > 0 && from != 0)) return false;
    // One checker of the other side may be hit; two or more close the place.
    if (from + die < 25) return places[from + die] >= -1;
    for (int i = 0; i < 19; ++i)
        if (places[i] > 0) return false;
    // A die larger than needed takes off only the rearmost checker. From 22 a 5 won't do while one
    // stands on 20, but a 3 reaches 25 exactly and will.
    for (int i = 19; i < from; ++i)
        if (places[i] > 0 && from + die > 25) return false;
    return true;
}

Places Moved(Places places, int from, int die) {
    const int to = std::min(from + die, 25);
    --places[from];
    // A hit turns -1 into 1, not 0. The checker that was hit just vanishes, as its bar isn't part
    // of the places.
    places[to] = std::max(places[to], 0) + 1;
    return places;
}

std::size_t MostDice(const Places& places, const Dice& dice) {
    std::size_t most = 0;
    // The set tries equal dice once, and the search stops as soon as a line uses all the dice.
    for (const int die : std::set(dice.begin(), dice.end()))
        for (int from = 0; from < 25 && most < dice.size(); ++from)
            if (MayMove(places, from, die))
                most = std::max(most, 1 + MostDice(Moved(places, from, die), Without(dice, die)));
    return most;
}

// When either die could be played but not both, it has to be the larger one. If the larger can't
// be played at all, the smaller is free.
bool MustUseLarger(const Places& places, const Dice& dice) {
    if (dice.size() != 2 || MostDice(places, dice) != 1) return false;
    return MostDice(places, {std::ranges::max(dice)}) == 1;
}

// A way carries one checker over one or more dice. Each stop on the road counts as a way of its
// own if the remaining dice can still bring the total up to the most.
std::set<Way> FindWays(const Places& places, const Dice& dice) {
    std::set<Way> ways;
    const std::size_t most = MostDice(places, dice);
    const bool mustUseLarger = MustUseLarger(places, dice);
    bool isHome = true;
    for (int i = 0; i < 19; ++i) isHome = isHome && places[i] <= 0;
    Dice order = dice;
    // The permutations have to begin with the sorted order, or some would be missed.
    std::ranges::sort(order);
    do {
        // Here continue goes on to the loop's condition, so the next order is still tried.
        if (mustUseLarger && order[0] < order[1]) continue;
        for (int start = 0; start < 25; ++start) {
            Places after = places;
            Dice used, left = order;
            // MayMove is asked again at every stop. With two checkers on the bar, the first to
            // enter can't go on, as the other is still waiting.
            for (int at = start; at < 25 && !left.empty() && MayMove(after, at, left[0]);) {
                // Home is judged before the way begins. A last checker on 18 with a 1 and a 6 may
                // go to 19, but leaves the board only as a second way.
                if (at + left[0] >= 25 && !isHome) break;
                after = Moved(after, at, left[0]);
                at = std::min(at + left[0], 25);
                used.push_back(left[0]);
                left.erase(left.begin());
                if (used.size() + MostDice(after, left) == most) ways.emplace(start, at, used);
            }
        }
    } while (std::ranges::next_permutation(order).found);
    return ways;
}

// Collects the boards on which a whole turn can end. If nothing can move, that is the starting
// board itself.
std::set<Places> FindEnds(const Places& places, const Dice& dice) {
    std::set<std::pair<Places, Dice>> seen;
    std::set<Places> ends;
    const auto goOn = [&](auto& self, const Places& now, const Dice& left, int leastDie) -> void {
        // Different orders often meet in the same position with the same dice left, and going on
        // once is enough.
        if (!seen.emplace(now, left).second) return;
        const std::size_t most = MostDice(now, left);
        if (most == 0) ends.insert(now);
        for (const int die : std::set(left.begin(), left.end()))
            for (int from = 0; from < 25; ++from) {
                if (die < leastDie || !MayMove(now, from, die)) continue;
                const Places after = Moved(now, from, die);
                if (1 + MostDice(after, Without(left, die)) == most) self(self, after, Without(left, die), 1);
            }
    };
    // The larger die is forced on the first move only; the calls further down pass 1.
    goOn(goOn, places, dice, MustUseLarger(places, dice) ? std::ranges::max(dice) : 1);
    return ends;
}

// The player's bar is index -1 and place 1 is index 0. For the opponent the bar is 24 and place 1
// is index 23.
int Index(int place, GameplayPlayerType side) {
    if (place == 25) return side == player ? Board::AllyOutIndex : Board::EnemyOutIndex;
    return side == player ? place - 1 : 24 - place;
}

int Place(int index, GameplayPlayerType side) {
    if (index >= Board::AllyOutIndex) return 25;
    return side == player ? index + 1 : 24 - index;
}

/// What the side to move sees; the other side's bar and tray don't matter to it.
Places Seen(const Board& board, GameplayPlayerType side) {
    Places places;
    for (int i = 0; i < 26; ++i) places[i] = board[Index(i, side)] * (side == player ? 1 : -1);
    return places;
}

/// Any 15 checkers a side: spread out, in heaps, on the bar, at home and partly gone.
Board AnyBoard(std::mt19937& random) {
    // The numbers of mt19937 are fixed by the standard, while those of the library's distributions
    // are not. The plain remainder gives the same boards everywhere.
    const auto below = [&](std::size_t end) { return static_cast<int>(random() % end); };
    Board board;
    for (const auto side : {player, opponent}) {
        // One time in three all of the side's checkers are at home or off; otherwise the rearmost
        // may be as far back as the bar.
        const int sign = side == player ? 1 : -1, rearmost = below(3) ? below(25) : 19;
        std::vector<int> heaps(1 + below(10));
        for (int& heap : heaps) heap = Index(rearmost + below(26 - rearmost), side);
        for (int i = 0; i < Board::TotalCheckers; ++i) {
            const int heap = heaps[below(heaps.size())];
            // A heap that the other side already holds can't be shared, so the checker goes to the
            // tray and the side still has 15.
            board[board[heap] * sign < 0 ? Index(25, side) : heap] += sign;
        }
    }
    return board;
}

struct Position {
    Board board;
    GameplayPlayerType side;
    Dice dice;

    friend std::ostream& operator<<(std::ostream& out, const Position& position) {
        return out << testing::PrintToString(Seen(position.board, position.side)) << " with "
                   << testing::PrintToString(position.dice);
    }
};

void ExpectSameWays(const Position& position) {
    const auto& [board, side, dice] = position;
    std::set<Way> ways;
    for (const Pass& pass : GetAvailablePasses(board, dice, side))
        ways.emplace(Place(pass.From, side), Place(pass.To, side), pass.UsedValues);
    // Sets are compared, so order and repeats don't count here. A failed ASSERT leaves only this
    // function, which is why the caller wraps it.
    ASSERT_EQ(ways, FindWays(Seen(board, side), dice)) << position;
}

void ExpectSameEnds(const Position& position) {
    const auto& [board, side, dice] = position;
    std::set<Places> ends;
    for (const Play& play : GetPlays(board, dice, side)) ends.insert(Seen(play.Result, side));
    ASSERT_EQ(ends, FindEnds(Seen(board, side), dice)) << position;
}

}  // namespace

TEST(PassFinderTests, FindsWhatTryingEverythingFinds) {
    std::mt19937 random(1);
    for (int i = 0; i < 100'000; ++i)
        for (const auto side : {player, opponent}) {
            // Any 36 values of i in a row go through all 36 rolls: 0 gives 1 and 1, and 7 gives 2
            // and 2.
            const Position position{AnyBoard(random), side, ValuesOfRoll(1 + i % 6, 1 + i / 6 % 6)};
            ASSERT_NO_FATAL_FAILURE(ExpectSameWays(position));
            if (i % 20 != 0) continue;
            ASSERT_NO_FATAL_FAILURE(ExpectSameEnds(position));
        }
}

TEST(PassFinderTests, ListsWaysInTheOrderOfTheirOffers) {
    const Board board = StartBoard();
    std::vector<std::pair<int, int>> ways;
    // Ordered by point, then by first die as given, with the longer way right behind the shorter:
    // 0 to 3, then on to 4.
    for (const Pass& pass : GetAvailablePasses(board, {3, 1}, player)) ways.emplace_back(pass.From, pass.To);
    EXPECT_THAT(ways, ElementsAre(Pair(0, 3), Pair(0, 4), Pair(0, 1), Pair(0, 4), Pair(11, 14), Pair(11, 15),
                                  Pair(16, 19), Pair(16, 20), Pair(16, 17), Pair(16, 20), Pair(18, 21), Pair(18, 22),
                                  Pair(18, 19), Pair(18, 22)));
}

TEST(PassFinderTests, SendsWhomItHitsToTheBar) {
    Board board;
    board[24] = -1;
    board[22] = board[17] = 1;
    const std::vector<Pass> passes = GetAvailablePasses(board, {2, 5}, opponent);
    // From the bar at 24 the 2 hits on 22, and the 5 goes on to hit on 17. Both checkers end up on
    // the player's bar, index -1.
    ASSERT_EQ(passes[1], (Pass{24, 17, {2, 5}, {22, 17}, true}));
    Apply(passes[1], board);

    Board expected;
    expected[-1] = 2;
    expected[17] = -1;
    EXPECT_EQ(board, expected);
}

TEST(PassFinderTests, BoardsFromOutsideMakeSense) {
    const BoardState whole(Board{});
    const auto isValid = [&](auto change) {
        BoardState state = whole;
        change(state);
        return IsValid(state);
    };
    // Ten on a point and five off make 15, the most a side can have; the sixth below is one too
    // many.
    EXPECT_TRUE(isValid([](BoardState& state) { state.Points[3] = 10, state.OffPlayer = 5; }));
    EXPECT_FALSE(isValid([](BoardState& state) { state.Points[3] = 10, state.OffPlayer = 6; }));
    EXPECT_FALSE(isValid([](BoardState& state) { state.BarOpponent = -1; }));
    EXPECT_FALSE(isValid([](BoardState& state) { state.Points.pop_back(); }));
}

}  // namespace game
