/*
 * Writes lengths of time from their whole parts, so leftover milliseconds are dropped, not
 * rounded.
 */
#include "util/TimeSpan.h"

#include "util/Format.h"

namespace game {

std::string FormatTimeSpan(TimeSpan span) {
    // Total hours don't wrap at a day: 93,784 seconds are "26:03:04".
    return Format("{0:D2}:{1:D2}:{2:D2}", span.totalHours(), span.minutes(), span.seconds());
}

std::string FormatTimeSpanMSOnly(TimeSpan span) { return Format("{0:D2}:{1:D2}", span.minutes(), span.seconds()); }

std::string FormatTimeSpanDHMS(TimeSpan span) {
    // The largest part above zero picks the form, and zeros after it stay: exactly one day is "1d
    // 0h 0m".
    if (span.days() > 0) return Format("{0}d {1}h {2}m", span.days(), span.hours(), span.minutes());
    if (span.hours() > 0) return Format("{0}h {1}m {2}s", span.hours(), span.minutes(), span.seconds());
    if (span.minutes() > 0) return Format("{0}m {1}s", span.minutes(), span.seconds());
    return Format("{0}s", span.seconds());
}

std::string FormatTimeSpanShortDHMS(TimeSpan span) {
    if (span.days() > 0) return Format("{0}d {1}h ", span.days(), span.hours());
    if (span.hours() > 0) return Format("{0}h {1}m ", span.hours(), span.minutes());
    // Days and hours are used up here, so minutes and seconds suffice.
    return FormatTimeSpanMSOnly(span);
}

}  // namespace game
