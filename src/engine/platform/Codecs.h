#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// 32 lower-case hexadecimal digits.
std::string Md5(std::string_view bytes);

std::string ToBase64(std::string_view bytes);
/// None if the text isn't Base64.
std::optional<std::string> FromBase64(std::string_view text);

/// A bare deflate stream, without a header.
std::string Deflate(std::string_view bytes);

/// As in a form: a blank becomes "+".
std::string UrlEncode(std::string_view text);
std::string UrlDecode(std::string_view text);
/// What stands behind the "?" of an address under a name, decoded; none if it isn't there.
std::optional<std::string> QueryValue(std::string_view url, std::string_view name);

}  // namespace engine
