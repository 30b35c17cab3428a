/*
 * Keeps one session guid for the whole process and makes the time values of requests from the
 * current clock.
 */
#include "backend/requests/RequestDefaults.h"

#include "util/DateTime.h"

namespace game {

static constexpr char TimeStampFormat[] = "yyyyMMddHHmmssffff";

static std::string& CurrentGuid() {
    static std::string guid;
    return guid;
}

const std::string& SessionGuid() { return CurrentGuid(); }

void SessionGuid(std::string guid) { CurrentGuid() = std::move(guid); }

std::string LocalTimeStamp() { return ToText(ToLocalTime(UtcNow()), TimeStampFormat); }

std::string UtcTimeStamp() { return ToText(UtcNow(), TimeStampFormat); }

std::int64_t TimeZone() {
    const DateTime now = UtcNow();
    // The clock is read once, so both times are of the same moment. Two hours ahead of UTC gives
    // -120.
    return (now - ToLocalTime(now)).milliseconds / 60'000;
}

}  // namespace game
