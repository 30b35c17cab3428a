/*
 * Appends entries in order; a key that is already there is kept twice, not replaced.
 */
#include "backend/reports/BIAttributes.h"

namespace game {

void BIAttributes::Add(std::string key, Value value) { _entries.emplace_back(std::move(key), std::move(value)); }

void BIAttributes::Add(const BIAttributes& more) {
    _entries.insert(_entries.end(), more._entries.begin(), more._entries.end());
}

}  // namespace game
