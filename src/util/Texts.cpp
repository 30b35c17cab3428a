/*
 * Reshapes names and texts for bundles, display and sending. The first two functions work on
 * decoded characters instead of bytes, so a letter of several bytes is neither split nor counted
 * twice.
 */
#include "util/Texts.h"

#include "engine/platform/Codecs.h"
#include "engine/text/Characters.h"

namespace game {

using namespace engine;

std::string ToBundleAcceptableName(std::string_view name) {
    std::u32string characters = ToCharacters(name);
    const auto sign = std::find_if_not(characters.begin(), characters.end(), [](char32_t character) {
        return IsLetter(character) || IsDigit(character) || IsSpace(character);
    });
    // The name ends at its first sign: "Level2Boss (old)" is cut to "Level2Boss", without the
    // space. Spaces at the ends are trimmed just in this case; otherwise they become underscores.
    if (sign != characters.end()) {
        characters.erase(sign, characters.end());
        while (!characters.empty() && IsSpace(characters.back())) characters.pop_back();
        characters.erase(characters.begin(), std::find_if_not(characters.begin(), characters.end(), IsSpace));
    }

    std::u32string result;
    // '$' marks the start, where no underscore belongs. It can't come from the name, being a sign
    // itself.
    char32_t previous = '$';
    for (const char32_t character : characters) {
        const bool isBetweenLetterAndDigit =
            (IsLetter(character) && IsDigit(previous)) || (IsDigit(character) && IsLetter(previous));
        // A capital after a space gets no underscore of its own, as the space already became one.
        if (isBetweenLetterAndDigit || (IsUpper(character) && previous != '$' && !IsSpace(previous))) result += '_';
        result += IsSpace(character) ? '_' : ToLower(character);
        previous = character;
    }
    return ToUtf8(result);
}

std::string EllipsisOverflow(std::string_view word, int symbols) {
    const std::u32string characters = ToCharacters(word);
    if (static_cast<int>(characters.size()) <= symbols) return std::string(word);
    return ToUtf8(characters.substr(0, symbols - 2)) + "...";
}

std::string CompressString(std::string_view text) { return ToBase64(Deflate(text)); }

}  // namespace game
