#pragma once

#include <compare>
#include <cstdint>
#include <string>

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

/// "26:03:04": hours, minutes and seconds.
std::string FormatTimeSpan(TimeSpan span);
/// "03:04": minutes and seconds, without the hours.
std::string FormatTimeSpanMSOnly(TimeSpan span);
/// "1d 2h 3m", or "2h 3m 4s" on the last day.
std::string FormatTimeSpanDHMS(TimeSpan span);
/// "1d 2h ", "2h 3m ", or "03:04" in the last hour.
std::string FormatTimeSpanShortDHMS(TimeSpan span);

}  // namespace game
