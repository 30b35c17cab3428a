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

/// What players read: "2d 15h", "2h 3m", or "4:55" in the last hour.
std::string FormatTimeSpan(TimeSpan span);

}  // namespace game
