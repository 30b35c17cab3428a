/*
 * Converts between UTF-8 and single code points and asks GLib's Unicode tables about them, so
 * letters beyond ASCII are classified too.
 */
#include "engine/text/Characters.h"

#include <glib.h>

namespace engine {

std::u32string ToCharacters(std::string_view text) {
    std::u32string characters;
    while (!text.empty()) {
        const gunichar character = g_utf8_get_char_validated(text.data(), static_cast<gssize>(text.size()));
        // GLib reports broken and cut-off sequences as -1 and -2, which as unsigned numbers lie
        // far above the last character.
        const bool isBroken = character >= 0x80000000;
        characters += isBroken ? U'\uFFFD' : static_cast<char32_t>(character);
        // Skipping one byte of a broken sequence lets the next whole character be read.
        text.remove_prefix(isBroken ? 1 : g_utf8_next_char(text.data()) - text.data());
    }
    return characters;
}

std::string ToUtf8(std::u32string_view characters) {
    std::string text;
    for (const char32_t character : characters) {
        char bytes[6];
        // GLib adds no zero at the end, so the count it returns is needed.
        text.append(bytes, g_unichar_to_utf8(character, bytes));
    }
    return text;
}

bool IsLetter(char32_t character) { return g_unichar_isalpha(character); }
bool IsDigit(char32_t character) { return g_unichar_isdigit(character); }
bool IsSpace(char32_t character) { return g_unichar_isspace(character); }
bool IsUpper(char32_t character) { return g_unichar_isupper(character); }
char32_t ToLower(char32_t character) { return g_unichar_tolower(character); }
char32_t ToUpper(char32_t character) { return g_unichar_toupper(character); }

}  // namespace engine
