#include <benchmark/benchmark.h>

#include "server/opponent/Opponent.h"

namespace game::practice {

/// Small doubles with all checkers apart: nothing leads to more boards.
static Board SpreadOut() {
    Board board;
    for (int i = 0; i < Board::TotalCheckers; ++i) board[i] = 1;
    board[23] = -Board::TotalCheckers;
    return board;
}

/// At most 0.1 ms.
static void LegalPasses(benchmark::State& state) {
    const Board board = SpreadOut();
    for (auto _ : state) benchmark::DoNotOptimize(GetAvailablePasses(board, {1, 1, 1, 1}, GameplayPlayerType::Player));
}
BENCHMARK(LegalPasses)->Unit(benchmark::kMillisecond);

/// At most 20 ms.
static void Decision(benchmark::State& state) {
    const Board board = SpreadOut();
    for (auto _ : state) benchmark::DoNotOptimize(ChoosePlay(board, {1, 1, 1, 1}, GameplayPlayerType::Player));
}
BENCHMARK(Decision)->Unit(benchmark::kMillisecond);

}  // namespace game::practice
