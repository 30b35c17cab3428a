#pragma once

#include <cstdint>

#include "util/DateTime.h"

/// Days and weeks of the house, which begin at midnight in UTC. The first day was a Thursday.
namespace game::practice {

constexpr std::int64_t secondsOfDay = 86'400, secondsOfWeek = 7 * secondsOfDay;

inline std::int64_t Now() { return UtcNow().milliseconds / 1000; }
inline std::int64_t Today() { return Now() / secondsOfDay; }
inline std::int64_t SecondsLeftToday() { return secondsOfDay - Now() % secondsOfDay; }
/// Weeks begin on Mondays.
inline std::int64_t ThisWeek() { return (Now() + 3 * secondsOfDay) / secondsOfWeek; }
inline std::int64_t SecondsLeftThisWeek() { return secondsOfWeek - (Now() + 3 * secondsOfDay) % secondsOfWeek; }

}  // namespace game::practice
