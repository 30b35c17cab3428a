#pragma once

#include <cstdint>
#include <string>

/// What most requests carry: who sends them, and when.
namespace game {

/// The key of the current login; empty before it.
const std::string& SessionGuid();
void SessionGuid(std::string guid);

/// This moment as "yyyyMMddHHmmssffff".
std::string LocalTimeStamp();
std::string UtcTimeStamp();
/// UTC less local time, in minutes.
std::int64_t TimeZone();

}  // namespace game
