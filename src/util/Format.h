#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

namespace game {

/// What a value looks like in a text: "D2" gives at least two digits, "N2" thousands and two decimals, "0,0" or
/// "#,0.##" a pattern of digits, "day|days" the word that goes with it. The same in every country; numbers keep all
/// their digits.
std::string ToText(std::int64_t value, std::string_view format);
std::string ToText(std::uint64_t value, std::string_view format);
std::string ToText(float value, std::string_view format = {});
std::string ToText(double value, std::string_view format = {});

/// A value on its way into a text. It isn't copied, so it must live until the text is written.
class FormatArgument {
public:
    template <class TValue>
    FormatArgument(const TValue& value)
        : _value(&value), _write([](const void* pointer, std::string_view format) {
              return Write(*static_cast<const TValue*>(pointer), format);
          }) {}

    std::string Text(std::string_view format) const { return _write(_value, format); }

private:
    template <class TValue>
    static std::string Write(const TValue& value, std::string_view format) {
        if constexpr (std::is_convertible_v<const TValue&, std::string_view>)
            return std::string(std::string_view(value));
        else if constexpr (std::same_as<TValue, bool>)
            return value ? "True" : "False";
        else if constexpr (std::same_as<TValue, char>)
            return {value};
        else if constexpr (std::signed_integral<TValue>)
            return ToText(static_cast<std::int64_t>(value), format);
        else if constexpr (std::unsigned_integral<TValue>)
            return ToText(static_cast<std::uint64_t>(value), format);
        else
            return ToText(value, format);
    }

    const void* _value;
    std::string (*_write)(const void* value, std::string_view format);
};

/// Puts values into a text: "{0}" or "{1:N2}" stands for a value, "{{" for a brace. Throws if the text asks for a
/// value that isn't there, or has a brace too many.
std::string Format(std::string_view format, std::initializer_list<FormatArgument> values);

template <class... TValues>
std::string Format(std::string_view format, const TValues&... values) {
    return Format(format, std::initializer_list<FormatArgument>{values...});
}

}  // namespace game
