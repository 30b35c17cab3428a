#include "engine/text/Sentence.h"

#include <algorithm>

#include "engine/text/Characters.h"

namespace engine {
namespace {

/// Words with capitals of their own.
constexpr std::u32string_view Known[] = {U"AM", U"Apple", U"Facebook", U"FAQ", U"GameCenter", U"Google",
                                         U"I",  U"OK",    U"PM",       U"USD", U"XP"};

/// Others than names, as in "Play Now".
constexpr std::u32string_view Plain[] = {U"Boards", U"Coupon", U"It", U"Lobby", U"Now", U"To"};

bool IsSmall(char32_t character) { return IsLetter(character) && ToUpper(character) != character; }

bool IsOneOf(char32_t character, std::u32string_view signs) { return signs.find(character) != signs.npos; }

/// Figures and currencies that touch letters, as in "1.5M" and "US$", belong to them.
bool IsInWord(char32_t character) { return IsLetter(character) || IsDigit(character) || IsOneOf(character, U"'’$€£¥"); }

std::u32string InSmall(std::u32string_view word) {
    std::u32string small(word);
    std::ranges::transform(small, small.begin(), ToLower);
    return small;
}

/// "4.99 EUR": what follows cents is a currency.
bool EndsInCents(std::u32string_view text) {
    if (text.size() < 5) return false;
    text.remove_prefix(text.size() - 4);
    return text[0] == '.' && IsDigit(text[1]) && IsDigit(text[2]) && text[3] == ' ';
}

/// A word in capitals as it reads within a sentence, after that text.
std::u32string Calm(std::u32string_view word, std::u32string_view before) {
    const std::u32string small = InSmall(word);
    const auto* known = std::ranges::find(Known, small, InSmall);
    if (known != std::end(Known)) return std::u32string(*known);
    const bool hasFigures = std::ranges::any_of(word, [](char32_t c) { return !IsLetter(c) && !IsOneOf(c, U"'’"); });
    return hasFigures || EndsInCents(before) ? std::u32string(word) : small;
}

/// "FREE" in a text that is quiet otherwise; "VIP" is short for something.
bool IsLoud(std::u32string_view word) {
    return std::ranges::count(Plain, word) || (word.size() > 3 && std::ranges::none_of(word, IsSmall));
}

std::u32string CalmAll(std::u32string_view text) {
    const bool isAllLoud = std::ranges::none_of(text, IsSmall);
    std::u32string calm;
    bool isStart = true;
    while (calm.size() < text.size()) {
        const std::u32string_view rest = text.substr(calm.size());
        const auto length = static_cast<std::size_t>(std::ranges::find_if_not(rest, IsInWord) - rest.begin());
        if (length == 0) {
            isStart = isStart || IsOneOf(rest[0], U".!?");
            calm += rest[0];
            continue;
        }
        std::u32string word(rest.substr(0, length));
        const bool isLoud = isAllLoud || IsLoud(word);
        if (isLoud) word = Calm(word, calm);
        if (calm.empty() || (isLoud && isStart)) word[0] = ToUpper(word[0]);
        isStart = false;
        calm += word;
    }
    return calm;
}

}  // namespace

std::string AsSentence(std::string_view text) {
    const std::string sentence = ToUtf8(CalmAll(ToCharacters(text)));
    return sentence.size() == text.size() ? sentence : std::string(text);
}

}  // namespace engine
