#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "util/DateTime.h"

namespace game::practice {

class Player;
class PracticeServer;

/// Days and weeks of the house, which begin at midnight in UTC. The first day was a Thursday.
constexpr std::int64_t secondsOfDay = 86'400, secondsOfWeek = 7 * secondsOfDay;

/// How far the house's calendar is ahead of the clock: "later" and "today" move it, and a new start of the server puts
/// it right.
inline std::int64_t secondsAhead = 0;

inline std::int64_t Now() { return UtcNow().milliseconds / 1000 + secondsAhead; }
/// What the client's own clock will show at a moment of the house's.
inline std::int64_t TrueTime(std::int64_t moment) { return moment - secondsAhead; }

inline std::int64_t Today() { return Now() / secondsOfDay; }
inline std::int64_t SecondsLeftToday() { return secondsOfDay - Now() % secondsOfDay; }

/// Weeks begin on Mondays.
inline std::int64_t ThisWeek() { return (Now() + 3 * secondsOfDay) / secondsOfWeek; }
inline std::int64_t SecondsLeftThisWeek() { return secondsOfWeek - (Now() + 3 * secondsOfDay) % secondsOfWeek; }

/// What time alone brings to a player, as long as the feature is on: looked after whenever the client asks for news. It
/// stands beside the feature's answers.
class TimePart {
public:
    TimePart(std::string feature, std::function<void(PracticeServer&, Player&)> lookAfter);
};
void LookAfterTime(PracticeServer& server, Player& player);

}  // namespace game::practice
