/*
 * Compares, joins and prints passes in the form of the backend's records.
 */
#pragma once

#include <string>
#include <vector>

#include "backend/records/PassInfo.h"

namespace game {

inline bool operator==(const PassInfo& a, const PassInfo& b) { return a.From == b.From && a.To == b.To; }

// Takes the first list by value, so the caller's own stays as it was.
inline std::vector<PassInfo> Joined(std::vector<PassInfo> first, const std::vector<PassInfo>& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

/// For the log.
std::string JoinPasses(const std::vector<PassInfo>& passes);

}  // namespace game
