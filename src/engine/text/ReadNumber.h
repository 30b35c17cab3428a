#pragma once

#include <fast_float/fast_float.h>

#include <charconv>
#include <concepts>
#include <string_view>
#include <system_error>

namespace engine {

/// Like std::from_chars, which not every library has for fractions.
template <class T>
std::from_chars_result ReadNumber(std::string_view text, T& value) {
    const char* end = text.data() + text.size();
    if constexpr (std::floating_point<T>) {
        const auto [next, error] = fast_float::from_chars(text.data(), end, value);
        return {next, error};
    } else {
        return std::from_chars(text.data(), end, value);
    }
}

}  // namespace engine
