#pragma once

#include <string>
#include <string_view>

namespace engine {

/// A text cut into characters, so that none is torn apart. A broken one reads as U+FFFD.
std::u32string ToCharacters(std::string_view text);
std::string ToUtf8(std::u32string_view characters);

bool IsLetter(char32_t character);
bool IsDigit(char32_t character);
bool IsSpace(char32_t character);
bool IsUpper(char32_t character);
char32_t ToLower(char32_t character);
char32_t ToUpper(char32_t character);

}  // namespace engine
