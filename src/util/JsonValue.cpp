/*
 * Turns a parsed JSON value into a flag, number or text by switching on the kind it holds. For
 * numeric targets, JSON integers go through Convert, fractions through Round and texts through
 * ReadNumber; a text for a bool goes to ReadFlag. What doesn't fit ends in Fail, which throws with
 * the offending value in the message.
 */
#include "util/JsonValue.h"

#include <boost/json.hpp>
#include <cmath>
#include <limits>

#include "engine/text/ReadNumber.h"
#include "util/Format.h"

namespace game {
namespace {

using boost::json::kind;
using boost::json::value;

[[noreturn]] void Fail(const value& json, const char* expected) {
    throw std::runtime_error(Format("{0} isn't {1}.", boost::json::serialize(json), expected));
}

std::string Trimmed(const value& json) {
    const std::string text(json.get_string());
    // A blank text has no first character to find, so start becomes its size; the count then can't
    // reach past the end and the result is empty.
    const std::size_t start = std::min(text.find_first_not_of(" \t\r\n"), text.size());
    return text.substr(start, text.find_last_not_of(" \t\r\n") + 1 - start);
}

template <class T>
T ReadNumber(const value& json) {
    std::string text = Trimmed(json);
    // Thousands separators go for floating-point targets: "1,234.5" is read as 1234.5. For an
    // integer the comma stays in the text.
    if (std::floating_point<T>) std::erase(text, ',');
    if (text.starts_with('+')) text.erase(0, 1);
    T number{};
    const auto [end, error] = engine::ReadNumber(text, number);
    // The number must use up the whole text, so a readable start with something behind it is
    // refused too.
    if (error != std::errc() || end != text.data() + text.size()) Fail(json, "a number that fits");
    return number;
}

bool ReadFlag(const value& json) {
    std::string text = Trimmed(json);
    // std::tolower is undefined for negative values, which a plain char may hold, hence the detour
    // over unsigned char.
    for (char& character : text) character = static_cast<char>(std::tolower(static_cast<unsigned char>(character)));
    if (text != "true" && text != "false") Fail(json, "true or false");
    return text == "true";
}

/// Halves go to the even neighbour.
template <std::integral T>
T Round(const value& json) {
    const double rounded = std::nearbyint(json.get_double());
    // This is 2 to the power of T's value bits, 2147483648 for int. A double holds it exactly,
    // unlike the largest 64-bit integers, so the comparison below is a strict one.
    const double end = std::ldexp(1.0, std::numeric_limits<T>::digits);
    // Written as a negation so that NaN, for which both comparisons are false, fails as well.
    if (!(rounded >= (std::is_signed_v<T> ? -end : 0) && rounded < end)) Fail(json, "a number that fits");
    return static_cast<T>(rounded);
}

template <class T, class TNumber>
T Convert(const value& json, TNumber number) {
    // std::in_range compares by value across signs: -1 for an unsigned fails here instead of
    // wrapping. It doesn't accept bool, for which any number but 0 becomes true.
    if constexpr (std::integral<T> && !std::same_as<T, bool>)
        if (!std::in_range<T>(number)) Fail(json, "a number that fits");
    return static_cast<T>(number);
}

}  // namespace

template <class T>
T ConvertToType(const value& json) {
    switch (json.kind()) {
        case kind::null: return T();
        case kind::bool_: return json.get_bool();
        case kind::int64: return Convert<T>(json, json.get_int64());
        case kind::uint64: return Convert<T>(json, json.get_uint64());
        case kind::double_:
            if constexpr (std::integral<T> && !std::same_as<T, bool>) return Round<T>(json);
            return static_cast<T>(json.get_double());
        case kind::string:
            if constexpr (std::same_as<T, bool>)
                return ReadFlag(json);
            else
                return ReadNumber<T>(json);
        // Arrays and objects end here.
        default: Fail(json, "a flag, number or text");
    }
}

template <>
std::string ConvertToType(const value& json) {
    switch (json.kind()) {
        case kind::null: return "";
        case kind::bool_: return Format("{0}", json.get_bool());
        case kind::int64: return Format("{0}", json.get_int64());
        case kind::uint64: return Format("{0}", json.get_uint64());
        case kind::double_: return Format("{0}", json.get_double());
        case kind::string: return std::string(json.get_string());
        default: Fail(json, "a flag, number or text");
    }
}

// The template's body is in this file, so a further target type needs its own line here to link.
template bool ConvertToType(const value&);
template int ConvertToType(const value&);
template unsigned ConvertToType(const value&);
template std::int64_t ConvertToType(const value&);
template std::uint64_t ConvertToType(const value&);
template float ConvertToType(const value&);
template double ConvertToType(const value&);

}  // namespace game
