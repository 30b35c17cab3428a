/*
 * Converts moments between milliseconds, Unix seconds, local time and text. A DateTime doesn't
 * record whether it is UTC or local, so a second ToLocalTime would shift it again; ToText writes
 * the fields as they stand.
 */
#include "util/DateTime.h"

#include <chrono>
#include <cmath>
#include <ctime>
#include <stdexcept>

#include "engine/scene/Stage.h"
#include "util/Format.h"

namespace game {

DateTime UtcNow() { return {engine::Stage::current().clock().unixMilliseconds()}; }

DateTime ToLocalTime(DateTime utc) {
    const std::time_t seconds = utc.milliseconds / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    // tm_gmtoff is in seconds east of UTC at that very moment, daylight saving included: two hours
    // make 7200, or 7,200,000 milliseconds.
    return utc + TimeSpan{local.tm_gmtoff * 1000};
}

DateTime TimestampToDateTime(double unixSeconds) {
    constexpr double firstYear = -62'135'596'800, lastYear = 253'402'300'800;
    // Written as a negation so that NaN, which fails both comparisons, throws too.
    if (!(unixSeconds >= firstYear && unixSeconds < lastYear))
        throw std::out_of_range(Format("No date lies {0} seconds from 1970.", unixSeconds));
    return {std::llround(unixSeconds * 1000)};
}

double ToUnixTimestamp(DateTime moment) { return static_cast<double>(moment.milliseconds) / 1000; }

std::string ToText(DateTime moment, std::string_view format) {
    if (format.empty()) format = "yyyy-MM-dd HH:mm:ss";
    using namespace std::chrono;
    const sys_time<milliseconds> time{milliseconds(moment.milliseconds)};
    // floor goes down before 1970 as well, so the time of day is never negative: -1 ms is
    // 1969-12-31 23:59:59.999.
    const year_month_day date(floor<days>(time));
    const hh_mm_ss clock(time - floor<days>(time));
    const int hours = static_cast<int>(clock.hours().count());
    const auto fraction = static_cast<int>(clock.subseconds().count());

    std::string text;
    for (std::size_t at = 0, end; at < format.size(); at = end) {
        const char letter = format[at];
        // A run of one letter is one field, and for numbers its length is the least number of
        // digits: "M" writes 7, "MM" 07.
        end = std::min(format.find_first_not_of(letter, at), format.size());
        const std::size_t length = end - at;
        const auto number = [&](int value) {
            return ToText(static_cast<std::int64_t>(value), std::string(length, '0'));
        };
        switch (letter) {
            case 'y': text += number(static_cast<int>(date.year())); break;
            case 'M': text += number(static_cast<int>(static_cast<unsigned>(date.month()))); break;
            case 'd': text += number(static_cast<int>(static_cast<unsigned>(date.day()))); break;
            case 'H': text += number(hours); break;
            // Hour 0 gives 12, 12 stays 12 and 13 gives 1.
            case 'h': text += number((hours + 11) % 12 + 1); break;
            case 'm': text += number(static_cast<int>(clock.minutes().count())); break;
            case 's': text += number(static_cast<int>(clock.seconds().count())); break;
            // Digits are cut, not rounded: 45 ms is "045", so "ff" writes 04 and "ffff" 0450.
            case 'f': text += (Format("{0:000}", fraction) + std::string(length, '0')).substr(0, length); break;
            case 't': text += hours < 12 ? "AM" : "PM"; break;
            default: text += format.substr(at, length);
        }
    }
    return text;
}

}  // namespace game
