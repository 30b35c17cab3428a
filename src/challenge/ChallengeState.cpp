/*
 * Answers questions about the running challenge from its context and changes nothing there. The
 * public searches each turn their key into a condition for one shared template, which walks the
 * benchmark group and returns the first entity that fits.
 */
#include "challenge/ChallengeState.h"

#include "contexts/Challenge.h"
#include "util/Enum.h"

namespace game {

bool IsChallengeActive(ChallengeContext& challenge) {
    // Each component is checked before it is read. A timer at 0 already counts as over.
    return challenge.hasChallengeConfig() && !challenge.challengeConfig().Status.empty() &&
           !challenge.challengeConfig().IsEnded && challenge.hasChallengeTimer() &&
           challenge.challengeTimer().RemainingTime >= 1;
}

bool HasPrize(const BenchmarkComponent& benchmark) { return !benchmark.PrizeTitle.empty(); }

bool IsOneOf(const BenchmarkComponent& benchmark, std::initializer_list<BenchmarkStatus> statuses) {
    // The status is kept as text, so each enum value is compared by its text. An empty list gives
    // false.
    return std::ranges::any_of(statuses, [&](BenchmarkStatus status) { return benchmark.Status == ToText(status); });
}

template <class TCondition>
static ChallengeEntity* FindBenchmark(ChallengeContext& challenge, TCondition condition) {
    for (ChallengeEntity& entity : challenge.GetGroup(ChallengeMatcher::Benchmark()).entities())
        if (condition(entity.benchmark())) return &entity;
    return nullptr;
}

ChallengeEntity* FindBenchmark(ChallengeContext& challenge, int id) {
    return FindBenchmark(challenge, [id](const BenchmarkComponent& benchmark) { return benchmark.Id == id; });
}

ChallengeEntity* FindBenchmark(ChallengeContext& challenge, const std::string& viewId) {
    // Compared as text, so an id that isn't a number needs no parsing and matches nothing: "7"
    // finds 7, "07" doesn't.
    return FindBenchmark(challenge,
                         [&](const BenchmarkComponent& benchmark) { return std::to_string(benchmark.Id) == viewId; });
}

ChallengeEntity* FindBenchmark(ChallengeContext& challenge, BenchmarkStatus status) {
    return FindBenchmark(challenge,
                         [status](const BenchmarkComponent& benchmark) { return IsOneOf(benchmark, {status}); });
}

}  // namespace game
