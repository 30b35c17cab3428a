#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace game {

/// A length of time in whole milliseconds.
struct TimeSpan {
    std::int64_t milliseconds = 0;

    static constexpr TimeSpan FromSeconds(double seconds) {
        return {static_cast<std::int64_t>(seconds * 1000 + (seconds < 0 ? -0.5 : 0.5))};
    }

    constexpr double totalSeconds() const { return static_cast<double>(milliseconds) / 1000; }
    constexpr std::int64_t days() const { return milliseconds / 86'400'000; }
    constexpr std::int64_t totalHours() const { return milliseconds / 3'600'000; }
    constexpr int hours() const { return static_cast<int>(totalHours() % 24); }
    constexpr int minutes() const { return static_cast<int>(milliseconds / 60'000 % 60); }
    constexpr int seconds() const { return static_cast<int>(milliseconds / 1000 % 60); }

    friend constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) { return {a.milliseconds + b.milliseconds}; }
    friend constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) { return {a.milliseconds - b.milliseconds}; }
    friend constexpr auto operator<=>(const TimeSpan&, const TimeSpan&) = default;
};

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

DateTime ToLocalTime(DateTime utc);
/// Throws if the moment lies outside the years 1 to 9999.
DateTime TimestampToDateTime(double unixSeconds);
double ToUnixTimestamp(DateTime moment);

/// By a pattern like "yyyy.MM.dd HH:mm:ss" or "hh:mm:ss.ff tt".
std::string ToText(DateTime moment, std::string_view format = {});
/// "26:03:04"
std::string ToText(TimeSpan span, std::string_view format = {});

/// "26:03:04": hours, minutes and seconds.
std::string FormatTimeSpan(TimeSpan span);
/// "03:04": minutes and seconds, without the hours.
std::string FormatTimeSpanMSOnly(TimeSpan span);
/// "1d 2h 3m", or "2h 3m 4s" on the last day.
std::string FormatTimeSpanDHMS(TimeSpan span);
/// "1d 2h ", "2h 3m ", or "03:04" in the last hour.
std::string FormatTimeSpanShortDHMS(TimeSpan span);

}  // namespace game
