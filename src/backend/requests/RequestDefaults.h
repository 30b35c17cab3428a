#pragma once

#include <string>

/// What most requests carry: who sends them, and when.
namespace game {

/// The key of the current login; empty before it.
const std::string& SessionGuid();
void SessionGuid(std::string guid);

/// This moment as "yyyyMMddHHmmssffff".
std::string LocalTimeStamp();
std::string UtcTimeStamp();

}  // namespace game
