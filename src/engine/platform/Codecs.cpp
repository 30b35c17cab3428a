/*
 * Turns bytes into text and back, for Base64 and for addresses. The functions keep no state.
 * QueryValue splits the raw address first and decodes only the value it found, so an encoded "&"
 * or "=" can't split a field.
 */
#include "engine/platform/Codecs.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstdint>

namespace engine {

static std::string ToHex(unsigned char byte, const char* digits) { return {digits[byte >> 4], digits[byte & 15]}; }

constexpr std::string_view Base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string ToBase64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (; !bytes.empty(); bytes.remove_prefix(std::min<std::size_t>(3, bytes.size()))) {
        unsigned bits = 0;
        for (std::size_t i = 0; i < 3; ++i) bits = bits << 8 | (i < bytes.size() ? std::uint8_t(bytes[i]) : 0);
        // A group of n bytes gives n + 1 digits, and "=" fills the rest: "M" alone is 0x4D0000,
        // whose first two sextets, 19 and 16, give "TQ==".
        for (std::size_t i = 0; i < 4; ++i) text += i <= bytes.size() ? Base64Digits[bits >> (18 - 6 * i) & 63] : '=';
    }
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    // At most two "=" are dropped; any other is not a digit and makes the whole text invalid.
    for (int padding = 0; padding < 2 && text.ends_with('='); padding++) text.remove_suffix(1);
    std::string bytes;
    unsigned bits = 0;
    int count = 0;
    for (const char character : text) {
        const std::size_t digit = Base64Digits.find(character);
        if (digit == Base64Digits.npos) return std::nullopt;
        // Older bits fall off the top of the unsigned number; at most the lowest 12 are still
        // needed.
        bits = bits << 6 | static_cast<unsigned>(digit);
        count += 6;
        if (count < 8) continue;
        count -= 8;
        bytes += static_cast<char>(bits >> count);
    }
    return bytes;
}

std::string UrlEncode(std::string_view text) {
    std::string encoded;
    for (const char character : text) {
        const auto byte = static_cast<unsigned char>(character);
        // Bytes from 0x80 up are ruled out first, since isalnum may accept them in some locales.
        if ((byte < 0x80 && std::isalnum(byte)) || std::string_view("-_.~").find(character) != std::string_view::npos)
            encoded += character;
        else
            encoded += character == ' ' ? "+" : "%" + ToHex(byte, "0123456789ABCDEF");
    }
    return encoded;
}

std::string UrlDecode(std::string_view text) {
    std::string decoded;
    for (std::size_t at = 0; at < text.size(); at++) {
        unsigned char byte = 0;
        const char* digits = text.data() + at + 1;
        // A "%" without two hexadecimal digits behind it stays as it is: "100%" remains "100%",
        // while "%41" becomes "A".
        if (text[at] == '%' && at + 2 < text.size() &&
            std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            decoded += static_cast<char>(byte);
            at += 2;
        } else {
            decoded += text[at] == '+' ? ' ' : text[at];
        }
    }
    return decoded;
}

std::optional<std::string> QueryValue(std::string_view url, std::string_view name) {
    url = url.substr(0, url.find('#'));
    while (url.find_first_of("?&") != url.npos) {
        url.remove_prefix(url.find_first_of("?&") + 1);
        const std::string_view field = url.substr(0, url.find('&'));
        // Without "=" the whole field is the name, and its value is empty.
        const std::size_t end = std::min(field.find('='), field.size());
        if (field.substr(0, end) == name) return UrlDecode(field.substr(std::min(end + 1, field.size())));
    }
    return std::nullopt;
}

}  // namespace engine
