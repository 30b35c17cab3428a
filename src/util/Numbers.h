#pragma once

#include <cstdint>
#include <string>

namespace game {

/// Experience points: "999", "1,234,567".
std::string ToXpFormat(int points);
/// "1,234,567", or "$1,234,567".
std::string ToBalanceFormat(std::int64_t amount, bool withDollar = false);
/// "99,999" below the smallest value to shorten, "123.5K" or "1.234M" from there on.
std::string ToPriceFormat(std::int64_t amount, std::int64_t minValue = 100'000);

}  // namespace game
