#pragma once

#include <string>
#include <string_view>

#include "util/TimeSpan.h"

namespace game {

/// A moment, in milliseconds since 1970 began: in UTC, or by the player's clock after ToLocalTime.
struct DateTime {
    std::int64_t milliseconds = 0;

    friend constexpr TimeSpan operator-(DateTime a, DateTime b) { return {a.milliseconds - b.milliseconds}; }
    friend constexpr DateTime operator+(DateTime moment, TimeSpan span) {
        return {moment.milliseconds + span.milliseconds};
    }
    friend constexpr DateTime operator-(DateTime moment, TimeSpan span) {
        return {moment.milliseconds - span.milliseconds};
    }
    friend constexpr auto operator<=>(const DateTime&, const DateTime&) = default;
};

/// By the game's clock, which nobody can set: an end counted from here stays true.
DateTime UtcNow();
DateTime ToLocalTime(DateTime utc);
/// Throws if the moment lies outside the years 1 to 9999.
DateTime TimestampToDateTime(double unixSeconds);
double ToUnixTimestamp(DateTime moment);

/// By a pattern like "yyyy.MM.dd HH:mm:ss" or "hh:mm:ss.ff tt".
std::string ToText(DateTime moment, std::string_view format = {});

}  // namespace game
