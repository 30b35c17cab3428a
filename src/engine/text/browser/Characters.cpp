/*
 * Turns UTF-8 bytes into whole characters and back, and sorts characters into letters, digits and
 * blanks. ToCharacters takes any bytes and puts U+FFFD where they form no character, so its result
 * can go through ToUtf8, which doesn't check its input.
 */
#include "engine/text/Characters.h"

#include <cwctype>

namespace engine {

std::u32string ToCharacters(std::string_view text) {
    std::u32string characters;
    while (!text.empty()) {
        const auto first = static_cast<unsigned char>(text[0]);
        // Bytes 0x80 to 0xC1 can't open a character and get length 0. For the bytes E2 82 AC the
        // length is 3, the mask leaves 2, and the loop builds 0x20AC.
        const std::size_t length = first < 0x80   ? 1
                                   : first < 0xC2 ? 0
                                   : first < 0xE0 ? 2
                                   : first < 0xF0 ? 3
                                   : first < 0xF5 ? 4
                                                  : 0;
        char32_t character = length > 1 ? first & (0x7F >> length) : first;
        std::size_t read = length ? 1 : 0;
        for (; read < length && read < text.size() && (text[read] & 0xC0) == 0x80; ++read)
            character = character << 6 | (text[read] & 0x3F);
        // The least value for each length; a smaller one was written with too many bytes and
        // counts as broken.
        constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
        const bool isBroken = !length || read < length || character < smallest[length] || character > 0x10FFFF ||
                              (character >= 0xD800 && character < 0xE000);
        characters += isBroken ? U'\uFFFD' : character;
        // After a broken start only one byte goes, so a good character right behind it survives.
        text.remove_prefix(isBroken ? 1 : length);
    }
    return characters;
}

std::string ToUtf8(std::u32string_view characters) {
    std::string text;
    for (const char32_t each : characters) {
        const int more = each < 0x80 ? 0 : each < 0x800 ? 1 : each < 0x10000 ? 2 : 3;
        constexpr unsigned starts[] = {0, 0xC0, 0xE0, 0xF0};
        // 0x20AC has two more bytes, so it starts with 0xE0 | 2.
        text += static_cast<char>(starts[more] | each >> 6 * more);
        for (int i = more - 1; i >= 0; --i) text += static_cast<char>(0x80 | (each >> 6 * i & 0x3F));
    }
    return text;
}

bool IsLetter(char32_t character) { return std::iswalpha(character) && !IsDigit(character); }
bool IsDigit(char32_t character) { return character >= '0' && character <= '9'; }
bool IsSpace(char32_t character) { return std::iswspace(character); }
bool IsUpper(char32_t character) { return std::iswupper(character); }
char32_t ToLower(char32_t character) { return std::towlower(character); }
char32_t ToUpper(char32_t character) { return std::towupper(character); }

}  // namespace engine
