#pragma once

#include <initializer_list>
#include <string>

#include "challenge/BenchmarkStatus.h"

namespace game {

class ChallengeContext;
class ChallengeEntity;
struct BenchmarkComponent;

/// There is a challenge, and time is left for it.
bool IsChallengeActive(ChallengeContext& challenge);

bool HasPrize(const BenchmarkComponent& benchmark);
bool IsOneOf(const BenchmarkComponent& benchmark, std::initializer_list<BenchmarkStatus> statuses);
/// Null if there is none. Views on the road have its id as theirs.
ChallengeEntity* FindBenchmark(ChallengeContext& challenge, int id);
ChallengeEntity* FindBenchmark(ChallengeContext& challenge, const std::string& viewId);
ChallengeEntity* FindBenchmark(ChallengeContext& challenge, BenchmarkStatus status);

}  // namespace game
