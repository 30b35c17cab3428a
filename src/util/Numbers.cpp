#include "util/Numbers.h"

#include <cmath>

#include "util/Format.h"

namespace game {

std::string ToXpFormat(int points) { return Format("{0:n0}", points); }

std::string ToBalanceFormat(std::int64_t amount, bool withDollar) {
    return Format("{0}{1:n0}", withDollar ? "$" : "", amount);
}

/// At most four digits. Single precision, and so 999,999,999 is already a billion.
static std::string Shorten(std::uint64_t amount, int unit = 0) {
    const auto thousands = static_cast<std::uint64_t>(static_cast<float>(amount) / 1000);
    const std::uint64_t rest = amount % 1000;
    const char* const units = "KMBT";
    if (thousands > 999)
        return units[unit + 1] ? Shorten(thousands, unit + 1) : Format("{0:n0}{1}", thousands, units[unit]);

    const int decimals = thousands > 99 ? 1 : thousands > 9 ? 2 : 3;
    const float share = static_cast<float>(rest) / std::pow(10.0f, static_cast<float>(3 - decimals));
    const int digits = static_cast<int>(share <= 9 ? std::nearbyint(share) : std::floor(share));
    std::string text = std::to_string(thousands);
    if (digits > 0) text += "." + ToText(std::int64_t{digits}, std::string(decimals, '0'));
    return text + units[unit];
}

std::string ToPriceFormat(std::int64_t amount, std::int64_t minValue) {
    const std::uint64_t size = amount < 0 ? -static_cast<std::uint64_t>(amount) : static_cast<std::uint64_t>(amount);
    const bool isShort = minValue <= 0 || size >= static_cast<std::uint64_t>(minValue);
    return (amount < 0 ? "-" : "") + (isShort ? Shorten(size) : Format("{0:n0}", size));
}

}  // namespace game
