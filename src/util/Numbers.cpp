/*
 * Writes points, balances and prices as text. For a price, ToPriceFormat sets the sign aside, and
 * a large enough amount passes through Rounded and then Shorten.
 */
#include "util/Numbers.h"

#include <cmath>

#include "util/Format.h"

namespace game {

std::string ToXpFormat(int points) { return Format("{0:n0}", points); }

std::string ToBalanceFormat(std::int64_t amount, bool withDollar) {
    return Format("{0}{1:n0}", withDollar ? "$" : "", amount);
}

/// Seven digits count, and so 999,999,999 is already a billion.
static std::uint64_t Rounded(std::uint64_t amount) {
    std::uint64_t unit = 1;
    while (amount / unit >= 10'000'000) unit *= 10;
    // For 999,999,999 the unit is 100, and adding 50 before the division carries it to
    // 1,000,000,000.
    return (amount + unit / 2) / unit * unit;
}

/// At most four digits, but for more trillions than that.
static std::string Shorten(std::uint64_t amount, int unit = 0) {
    const char* const units = "KMBT";
    const std::uint64_t thousands = amount / 1000;
    if (thousands > 999)
        return units[unit + 1] ? Shorten(thousands, unit + 1) : Format("{0:n0}{1}", thousands, units[unit]);

    const int decimals = thousands > 99 ? 1 : thousands > 9 ? 2 : 3;
    const double share = static_cast<double>(amount % 1000) / std::pow(10, 3 - decimals);
    // 123,456 has the share 4.56 and becomes "123.5K". Above 9 the share is cut off, so a single
    // decimal can't round up to 10.
    const auto digits = static_cast<std::int64_t>(share <= 9 ? std::nearbyint(share) : std::floor(share));
    std::string text = std::to_string(thousands);
    // The zeros keep the places: 1,050 is "1.050K", not "1.50K".
    if (digits > 0) text += "." + ToText(digits, std::string(decimals, '0'));
    return text + units[unit];
}

std::string ToPriceFormat(std::int64_t amount, std::int64_t minValue) {
    // Negated as unsigned, because the lowest int64 has no positive counterpart.
    const std::uint64_t size = amount < 0 ? -static_cast<std::uint64_t>(amount) : static_cast<std::uint64_t>(amount);
    const bool isShort = minValue <= 0 || size >= static_cast<std::uint64_t>(minValue);
    return (amount < 0 ? "-" : "") + (isShort ? Shorten(Rounded(size)) : Format("{0:n0}", size));
}

}  // namespace game
