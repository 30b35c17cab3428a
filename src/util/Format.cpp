/*
 * Writes numbers as text and fills the places in a format. Format cuts out each place and hands
 * its value the rest of the braces as that value's own format. Numbers with a format pass through
 * Decimal, which holds their digits as text, and Write, which shapes them by what ReadShape made
 * of the format. A format that isn't understood throws std::runtime_error.
 */
#include "util/Format.h"

#include <charconv>
#include <cmath>
#include <stdexcept>

namespace game {
namespace {

/// A number in decimal digits, so that rounding gives what a reader would expect.
struct Decimal {
    bool isNegative = false;
    std::string whole, fraction;

    // Takes plain fixed notation only: "-12.50" becomes negative, "12" and "50". An exponent would
    // end up among the digits.
    explicit Decimal(std::string_view text) {
        isNegative = text.starts_with('-');
        if (isNegative) text.remove_prefix(1);
        const std::size_t point = std::min(text.find('.'), text.size());
        whole = text.substr(0, point);
        if (point < text.size()) fraction = text.substr(point + 1);
    }

    /// Halves go away from zero.
    void Round(std::size_t places) {
        if (fraction.size() <= places) return;
        const bool isUp = fraction[places] >= '5';
        fraction.resize(places);
        if (!isUp) return;
        // The extra zero gives a carry somewhere to go. For 9.96 to one place "099" becomes "100",
        // split into "10" and "0". Write removes a zero that wasn't needed.
        std::string digits = "0" + whole + fraction;
        std::size_t last = digits.size() - 1;
        for (; digits[last] == '9'; last--) digits[last] = '0';
        digits[last]++;
        whole = digits.substr(0, digits.size() - places);
        fraction = digits.substr(digits.size() - places);
    }
};

/// How many digits to write.
struct Shape {
    std::size_t minWhole = 1, minFraction = 0, maxFraction = 0;
    bool isGrouped = false;
};

Shape ReadPattern(std::string_view pattern) {
    const std::size_t point = std::min(pattern.find('.'), pattern.size());
    const std::string_view whole = pattern.substr(0, point);
    const std::string_view fraction = point < pattern.size() ? pattern.substr(point + 1) : "";
    if (pattern.find_first_not_of("0#,.") != pattern.npos || fraction.find_first_not_of("0#") != fraction.npos)
        throw std::runtime_error("Unknown number format: " + std::string(pattern));
    // With only '#' after the point find_last_of gives npos, and adding 1 wraps to 0. So "#,0.##"
    // means at least one whole digit, up to two decimals and commas, while "#" alone writes 0 as
    // an empty text.
    return {static_cast<std::size_t>(std::count(whole.begin(), whole.end(), '0')), fraction.find_last_of('0') + 1,
            fraction.size(), whole.find(',') != whole.npos};
}

Shape ReadShape(std::string_view format) {
    const char kind = format.empty() ? 'D' : format[0];
    if (kind == '0' || kind == '#') return ReadPattern(format);
    const std::string_view digits = format.substr(std::min<std::size_t>(1, format.size()));
    std::size_t count = kind == 'N' || kind == 'n' ? 2 : 1;
    // Without digits from_chars leaves count alone, so "N" means two decimals and "D" one digit.
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), count);
    if (end == digits.data() + digits.size()) {
        if (kind == 'D' || kind == 'd') return {std::max<std::size_t>(1, count)};
        if (kind == 'N' || kind == 'n') return {1, count, count, true};
    }
    throw std::runtime_error("Unknown number format: " + std::string(format));
}

std::string Write(Decimal number, std::string_view format) {
    const Shape shape = ReadShape(format);
    // Rounding comes first, as a carry can add a whole digit or leave zeros that the steps below
    // trim.
    number.Round(shape.maxFraction);
    std::string& whole = number.whole;
    std::string& fraction = number.fraction;
    whole.erase(0, std::min(whole.find_first_not_of('0'), whole.size()));
    if (whole.size() < shape.minWhole) whole.insert(0, shape.minWhole - whole.size(), '0');
    while (fraction.size() > shape.minFraction && fraction.back() == '0') fraction.pop_back();
    if (fraction.size() < shape.minFraction) fraction.resize(shape.minFraction, '0');
    // Checked after rounding, so -0.004 under "N2" is written "0.00" without a sign.
    const bool isZero = (whole + fraction).find_first_not_of('0') == std::string::npos;
    // Places count from the end and each comma adds one, hence steps of 4: 1234567 becomes
    // "1234,567" and then "1,234,567".
    if (shape.isGrouped)
        for (std::size_t place = 3; place < whole.size(); place += 4) whole.insert(whole.size() - place, ",");
    return (number.isNegative && !isZero ? "-" : "") + whole + (fraction.empty() ? "" : "." + fraction);
}

/// The fewest digits that give the number back when read.
template <class TNumber>
std::string Shortest(TNumber value, std::chars_format notation) {
    char text[512];
    return {text, std::to_chars(text, text + sizeof text, value, notation).ptr};
}

// A template, so that a float keeps a float's digits: 0.1f gives "0.1", where a widened double
// would give 0.10000000149011612.
template <class TNumber>
std::string WriteReal(TNumber value, std::string_view format) {
    if (!std::isfinite(value)) return std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity";
    // Rounding works on the shortest digits: 2.675 under "N2" gives 2.68, though the stored binary
    // value lies just below 2.675.
    if (!format.empty()) return Write(Decimal(Shortest(value, std::chars_format::fixed)), format);
    // Minus zero is written "0" too, and zero stays off the scientific branch.
    if (value == 0) return "0";
    const bool isPlain = std::abs(value) >= TNumber(1e-5) && std::abs(value) < TNumber(1e15);
    return Shortest(value, isPlain ? std::chars_format::fixed : std::chars_format::scientific);
}

}  // namespace

std::string ToText(std::int64_t value, std::string_view format) {
    const std::size_t bar = format.find('|');
    // Only exactly 1 takes the first word; 0 and -1 take the second.
    if (bar != format.npos) return std::string(value == 1 ? format.substr(0, bar) : format.substr(bar + 1));
    return format.empty() ? std::to_string(value) : Write(Decimal(std::to_string(value)), format);
}

std::string ToText(std::uint64_t value, std::string_view format) {
    return format.empty() ? std::to_string(value) : Write(Decimal(std::to_string(value)), format);
}

std::string ToText(float value, std::string_view format) { return WriteReal(value, format); }

std::string ToText(double value, std::string_view format) { return WriteReal(value, format); }

std::string Format(std::string_view format, std::initializer_list<FormatArgument> values) {
    const auto fail = [&] {
        throw std::runtime_error("Input string was not in a correct format: " + std::string(format));
    };
    std::string text;
    for (std::size_t at = 0; at < format.size(); at++) {
        const char character = format[at];
        if (character != '{' && character != '}') {
            text += character;
            continue;
        }
        if (at + 1 < format.size() && format[at + 1] == character) {
            text += format[at++];
            continue;
        }
        const std::size_t end = format.find('}', at);
        if (character == '}' || end == format.npos) fail();
        const std::string_view place = format.substr(at + 1, end - at - 1);
        std::size_t index = 0;
        // "{1:N2}" gives index 1 and leaves ":N2". An empty index, a space or an index past the
        // last value fails, while values the text doesn't use are ignored.
        const auto [rest, error] = std::from_chars(place.data(), place.data() + place.size(), index);
        const std::string_view valueFormat(rest, place.data() + place.size());
        if (error != std::errc() || index >= values.size() || !(valueFormat.empty() || valueFormat[0] == ':')) fail();
        text += values.begin()[index].Text(valueFormat.substr(valueFormat.empty() ? 0 : 1));
        at = end;
    }
    return text;
}

}  // namespace game
