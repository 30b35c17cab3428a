/*
 * Measures two costs of the entity framework: a frame of 1700 reactive systems for which the
 * benchmark creates no entity, and the replacement of a component that ten collectors watch. The
 * first puts 170 features of ten systems each under one root and times only Execute and Cleanup.
 * The second keeps its collectors alive in a vector while a single entity changes again and again.
 */
#include <benchmark/benchmark.h>

#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "ecs/Systems.h"
#include "match/GameplayPlayerType.h"

namespace game {

class IdleSystem final : public ecs::ReactiveSystem<GameplayEntity> {
public:
    IdleSystem(Contexts& contexts, const ecs::MatcherOf<GameplayEntity>& matcher)
        : ReactiveSystem(contexts.gameplay(), {matcher}) {}

private:
    bool Filter(GameplayEntity&) override { return true; }
    void Execute(const Entities&) override {}
};

/// At most 50 µs.
static void IdleFrameOf1700Systems(benchmark::State& state) {
    Contexts contexts;
    ecs::Feature root;
    for (int feature = 0; feature < 170; ++feature) {
        auto systems = std::make_unique<ecs::Feature>();
        for (int system = 0; system < 10; ++system) systems->Add<IdleSystem>(contexts, GameplayMatcher::Point());
        root.Add(std::move(systems));
    }
    for (auto _ : state) {
        root.Execute();
        root.Cleanup();
    }
}
BENCHMARK(IdleFrameOf1700Systems)->Unit(benchmark::kMicrosecond);

/// At most 1 µs.
static void ReplaceWatchedByTenGroupsAndTenCollectors(benchmark::State& state) {
    GameplayContext gameplay;
    std::vector<std::unique_ptr<ecs::Collector>> collectors;
    for (int other = 0; other < 10; ++other) {
        // The second index runs from 0 to 9, so that the matchers differ from each other.
        const ecs::MatcherOf<GameplayEntity> matcher({}, {gameplay.IndexOf(PointComponent::type), other});
        collectors.push_back(std::make_unique<ecs::Collector>(gameplay.Triggers({matcher})));
    }
    GameplayEntity& point = gameplay.CreateEntity();
    int count = 0;
    for (auto _ : state) point.ReplacePoint(GameplayPlayerType::Player, ++count);
}
BENCHMARK(ReplaceWatchedByTenGroupsAndTenCollectors);

}  // namespace game
