/*
 * Works out the legal moves of backgammon for one side. Distances are counted along the side's own
 * way, from 0 on the bar to Side::Out, so both sides share the same code. GetAvailablePasses lists
 * the ways of each checker with the unused dice. GetPlays and Follow call it again after each
 * single-die pass, the first to list whole turns, the second to check one.
 */
#include "match/PassFinder.h"

#include <algorithm>
#include <deque>
#include <iterator>
#include <optional>
#include <set>
#include <tuple>

namespace game {

namespace {

/// Where one die takes a checker, if it may go there.
std::optional<int> FindTarget(const Board& board, Side side, int from, int value) {
    const int rearmost = side.Rearmost(board), to = from + value;
    if (from != 0 && rearmost == 0) return {};
    // Count is negative for the other side's checkers: -1 is a lone one that can be hit, -2 or
    // less blocks the point.
    if (to < Side::Out) return side.Count(board, to) >= -1 ? std::optional(to) : std::nullopt;
    // Bearing off needs all checkers at home. An exact value will do from any point there, a
    // larger one only for the rearmost checker.
    return rearmost >= Side::Home && (to == Side::Out || from == rearmost) ? std::optional(Side::Out) : std::nullopt;
}

bool CanPlay(const Board& board, Side side, int value) {
    for (int from = 0; from < Side::Out; ++from)
        if (side.Count(board, from) > 0 && FindTarget(board, side, from, value)) return true;
    return false;
}

/// One checker's ways with the first value, the first two and so on. Who isn't at home yet bears off with a pass of its
/// own.
void AddPasses(Board board, Side side, int from, const std::vector<int>& values, std::vector<Pass>& passes) {
    const bool bearsOff = side.Rearmost(board) >= Side::Home;
    Pass pass{.From = side.Index(from)};
    for (const int value : values) {
        const auto to = FindTarget(board, side, from, value);
        if (!to || (*to == Side::Out && !bearsOff)) return;
        Pass step{.From = side.Index(from), .To = side.Index(*to)};
        if (side.Count(board, *to) == -1) {
            step.BlotIndexes = {step.To};
            pass.BlotIndexes.push_back(step.To);
            pass.Blot = true;
        }
        // The next value is tried on the board after this step: if a second checker is still on
        // the bar, the way ends here.
        Apply(step, board);
        pass.To = step.To;
        pass.UsedValues.push_back(value);
        // Each stage is listed: from 1 with 3 and 5 come the passes to 4 and to 9.
        passes.push_back(pass);
        if (*to == Side::Out) return;
        from = *to;
    }
}

}  // namespace

std::vector<int> ValuesOfRoll(int first, int second) {
    if (first == second) return {first, first, first, first};
    return {first, second};
}

std::vector<Pass> GetAvailablePasses(const Board& board, const std::vector<int>& unusedValues, Side side) {
    const bool differ = unusedValues.size() == 2 && unusedValues[0] != unusedValues[1];
    std::vector<Pass> passes;
    for (int index = Board::AllyBarIndex; index <= Board::EnemyBarIndex; ++index) {
        if (board[index] * side.Sign() <= 0) continue;
        const int from = side.Way(index);
        AddPasses(board, side, from, unusedValues, passes);
        if (differ) AddPasses(board, side, from, {unusedValues[1], unusedValues[0]}, passes);
    }
    // With equal dice every order uses as many.
    if (!differ) return passes;

    const auto usesBoth = [&](const Pass& pass) {
        if (pass.UsedValues.size() == 2) return true;
        Board next = board;
        Apply(pass, next);
        // Of 3 and 5 with 3 used, 8 - 3 leaves 5, and any checker may play it.
        return CanPlay(next, side, unusedValues[0] + unusedValues[1] - pass.UsedValues[0]);
    };
    const auto usesLarger = [&](const Pass& pass) { return pass.UsedValues[0] == std::ranges::max(unusedValues); };
    std::vector<Pass> best;
    std::ranges::copy_if(passes, std::back_inserter(best), usesBoth);
    // Reached only if no way uses both dice. If 6 or 2 can be played but not both, the passes with
    // 6 remain.
    if (best.empty()) std::ranges::copy_if(passes, std::back_inserter(best), usesLarger);
    return best.empty() ? passes : best;
}

void Apply(const Pass& pass, Board& board) {
    const int checker = board[pass.From] > 0 ? 1 : -1;
    for (const int blot : pass.BlotIndexes) {
        // Cleared before the checker arrives, so that a blot of -1 on the target ends as 1, not 0.
        board[blot] = 0;
        board[checker > 0 ? Board::EnemyBarIndex : Board::AllyBarIndex] -= checker;
    }
    board[pass.From] -= checker;
    board[pass.To] += checker;
}

std::vector<Play> GetPlays(const Board& board, const std::vector<int>& values, Side side) {
    struct Position {
        Play play;
        std::vector<int> unused;
    };
    std::vector<Play> plays;
    std::deque<Position> open{{{{}, board}, values}};
    std::set<std::tuple<std::vector<int>, Board>> seen;
    for (; !open.empty(); open.pop_front()) {
        // The reference stays good while positions are added, as push_back on a deque doesn't move
        // its elements.
        const Position& current = open.front();
        bool isOver = true;
        for (const Pass& pass : GetAvailablePasses(current.play.Result, current.unused, side)) {
            if (pass.UsedValues.size() > 1) continue;
            // Set before the check for duplicates: a position whose continuations are all known
            // already is still not an end.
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

PassInfo Serialize(int from, int to) {
    const bool isBar = from == Board::AllyBarIndex || from == Board::EnemyBarIndex;
    const bool isOut = to == Board::AllyOutIndex || to == Board::EnemyOutIndex;
    return {.From = isBar ? "bar" : std::to_string(from), .To = isOut ? "off" : std::to_string(to)};
}

std::optional<Board> Follow(const Board& board, const std::vector<int>& values, std::span<const PassInfo> passes,
                            Side side) {
    const std::vector<Pass> legal = GetAvailablePasses(board, values, side);
    // With dice still playable the turn isn't whole: three passes told for 3-3 are refused if a
    // fourth can be played.
    if (passes.empty()) return legal.empty() ? std::optional(board) : std::nullopt;
    for (const Pass& pass : legal) {
        const PassInfo info = Serialize(pass.From, pass.To);
        if (pass.UsedValues.size() > 1 || info.From != passes[0].From || info.To != passes[0].To) continue;
        Board next = board;
        Apply(pass, next);
        std::vector<int> left = values;
        left.erase(std::ranges::find(left, pass.UsedValues[0]));
        // The same pass may be open to either die, as when bearing off, so a dead end goes on to
        // the next match.
        if (const auto end = Follow(next, left, passes.subspan(1), side)) return end;
    }
    return {};
}

}  // namespace game
