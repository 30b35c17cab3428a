#include "match/PassFinder.h"

#include <algorithm>
#include <deque>
#include <iterator>
#include <optional>
#include <set>
#include <tuple>

namespace game {

namespace {

constexpr int kHome = 19;
constexpr int kOut = 25;

/// A side counts places by its own way: 0 is its bar, 1..24 are the points, its home from 19 on, and 25 is its tray.
struct Side {
    bool isPlayer;

    int WayTo(int index) const {
        if (index >= Board::AllyOutIndex) return kOut;
        return isPlayer ? index + 1 : Board::TotalPoints - index;
    }
    int Index(int way) const {
        if (way == kOut) return isPlayer ? Board::AllyOutIndex : Board::EnemyOutIndex;
        return isPlayer ? way - 1 : Board::TotalPoints - way;
    }
    int OpposingBar() const { return isPlayer ? Board::EnemyBarIndex : Board::AllyBarIndex; }
    int Sign() const { return isPlayer ? 1 : -1; }
    /// Its checkers on the place; those of the other side are less than none.
    int Count(const Board& board, int index) const { return board[index] * Sign(); }

    int Rearmost(const Board& board) const {
        int way = 0;
        while (way < kOut && Count(board, Index(way)) <= 0) ++way;
        return way;
    }
};

/// Where one die takes a checker.
std::optional<int> FindTarget(const Board& board, Side side, int from, int value) {
    const int rearmost = side.Rearmost(board), start = side.WayTo(from), end = start + value;
    if (start != 0 && rearmost == 0) return {};
    if (end >= kOut) {
        if (rearmost < kHome || (end > kOut && start > rearmost)) return {};
        return side.Index(kOut);
    }
    const int target = side.Index(end);
    return side.Count(board, target) >= -1 ? std::optional(target) : std::nullopt;
}

std::vector<int> FindSources(const Board& board, Side side) {
    std::vector<int> sources;
    for (int i = Board::AllyBarIndex; i <= Board::EnemyBarIndex; ++i)
        if (side.Count(board, i) > 0) sources.push_back(i);
    return sources;
}

bool CanPlay(const Board& board, Side side, int value) {
    return std::ranges::any_of(FindSources(board, side),
                               [&](int from) { return FindTarget(board, side, from, value).has_value(); });
}

/// One checker's ways with the first value, the first two and so on. Who isn't at home yet bears off with a pass of its own.
void AddPasses(Board board, Side side, int from, const std::vector<int>& values, std::vector<Pass>& passes) {
    const bool bearsOff = side.Rearmost(board) >= kHome;
    Pass pass{.From = from, .To = from};
    for (const int value : values) {
        const auto target = FindTarget(board, side, pass.To, value);
        if (!target || (*target == side.Index(kOut) && !bearsOff)) return;
        Pass step{.From = pass.To, .To = *target};
        if (side.Count(board, *target) == -1) {
            step.BlotIndexes = {*target};
            pass.BlotIndexes.push_back(*target);
            pass.Blot = true;
        }
        Apply(step, board);
        pass.To = *target;
        pass.UsedValues.push_back(value);
        passes.push_back(pass);
        if (*target == side.Index(kOut)) return;
    }
}

}  // namespace

std::vector<int> ValuesOfRoll(int first, int second) {
    if (first == second) return {first, first, first, first};
    return {first, second};
}

std::vector<Pass> GetAvailablePasses(const Board& board, const std::vector<int>& unusedValues, GameplayPlayerType type) {
    const Side side{type == GameplayPlayerType::Player};
    const bool differ = unusedValues.size() == 2 && unusedValues[0] != unusedValues[1];
    std::vector<Pass> passes;
    for (const int from : FindSources(board, side)) {
        AddPasses(board, side, from, unusedValues, passes);
        if (differ) AddPasses(board, side, from, {unusedValues[1], unusedValues[0]}, passes);
    }
    // With equal dice every order uses as many.
    if (!differ) return passes;

    const auto usesBoth = [&](const Pass& pass) {
        if (pass.UsedValues.size() == 2) return true;
        Board next = board;
        Apply(pass, next);
        return CanPlay(next, side, unusedValues[0] + unusedValues[1] - pass.UsedValues[0]);
    };
    const auto usesLarger = [&](const Pass& pass) { return pass.UsedValues[0] == std::ranges::max(unusedValues); };
    std::vector<Pass> best;
    std::ranges::copy_if(passes, std::back_inserter(best), usesBoth);
    if (best.empty()) std::ranges::copy_if(passes, std::back_inserter(best), usesLarger);
    return best.empty() ? passes : best;
}

void Apply(const Pass& pass, Board& board) {
    const Side side{board[pass.From] > 0};
    for (const int blot : pass.BlotIndexes) {
        board[blot] = 0;
        board[side.OpposingBar()] -= side.Sign();
    }
    board[pass.From] -= side.Sign();
    board[pass.To] += side.Sign();
}

std::vector<Play> GetPlays(const Board& board, const std::vector<int>& values, GameplayPlayerType side) {
    struct Position {
        Play play;
        std::vector<int> unused;
    };
    std::vector<Play> plays;
    std::deque<Position> open{{{{}, board}, values}};
    std::set<std::tuple<std::vector<int>, Board>> seen;
    for (; !open.empty(); open.pop_front()) {
        const Position& current = open.front();
        bool isOver = true;
        for (const Pass& pass : GetAvailablePasses(current.play.Result, current.unused, side)) {
            if (pass.UsedValues.size() > 1) continue;
            isOver = false;
            Position next = current;
            Apply(pass, next.play.Result);
            next.unused.erase(std::ranges::find(next.unused, pass.UsedValues[0]));
            if (!seen.emplace(next.unused, next.play.Result).second) continue;
            next.play.Passes.push_back(pass);
            open.push_back(std::move(next));
        }
        if (isOver) plays.push_back(current.play);
    }
    return plays;
}

PassInfo Serialize(const Pass& pass) {
    const auto isBar = pass.From == Board::AllyBarIndex || pass.From == Board::EnemyBarIndex;
    const auto isOut = pass.To == Board::AllyOutIndex || pass.To == Board::EnemyOutIndex;
    return {.From = isBar ? "bar" : std::to_string(pass.From), .To = isOut ? "off" : std::to_string(pass.To)};
}

}  // namespace game
