#pragma once

#include <cstdint>
#include <string>

#include "util/Format.h"

namespace game {

/// "1,234,567", "−250", or "$1,234,567".
std::string ToBalanceFormat(std::int64_t amount, bool withDollar = false);
/// "99,999" below the smallest value to shorten, "123.5K" or "1.234M" from there on.
std::string ToPriceFormat(std::int64_t amount, std::int64_t minValue = 100'000);
/// "×2": a factor, or how many there are of a thing.
template <class TNumber>
std::string ToTimesFormat(TNumber times) {
    return Format("×{0}", times);
}
/// "1 : 0".
std::string ToScoreFormat(int left, int right);

}  // namespace game
