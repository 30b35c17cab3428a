#include "util/TimeSpan.h"

#include "util/Format.h"

namespace game {

std::string FormatTimeSpan(TimeSpan span) {
    if (span.days() > 0) return Format("{0}d {1}h", span.days(), span.hours());
    if (span.hours() > 0) return Format("{0}h {1}m", span.hours(), span.minutes());
    return Format("{0}:{1:D2}", span.minutes(), span.seconds());
}

}  // namespace game
