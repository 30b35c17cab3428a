#include "match/Table.h"

#include <benchmark/benchmark.h>

namespace game {

/// At most 3 s: from the search for an opponent to the result, 60 frames a second.
static void WholeMatch(benchmark::State& state) {
    engine::Stage stage{engine::Clock(1 / 60.)};
    Table table(stage);
    for (auto _ : state) {
        if (!table.Sit("1") || !table.Play(3600)) return state.SkipWithError("the match hangs");
        table.Leave();
    }
}
BENCHMARK(WholeMatch)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace game
