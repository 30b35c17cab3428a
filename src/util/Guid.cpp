/*
 * Makes random GUIDs and converts them to and from text, with the bytes in the order they are
 * written.
 */
#include "util/Guid.h"

#include <charconv>
#include <random>

namespace game {

Guid Guid::New() {
    std::random_device device;
    Guid guid;
    for (auto& byte : guid.bytes) byte = static_cast<std::uint8_t>(device());
    // Marks it as version 4 and, in byte 8, as the standard variant: 0xAB becomes 0x4B here, and
    // 0xFF becomes 0xBF there.
    guid.bytes[6] = (guid.bytes[6] & 0x0f) | 0x40;
    guid.bytes[8] = (guid.bytes[8] & 0x3f) | 0x80;
    return guid;
}

std::optional<Guid> Guid::Parse(std::string_view text) {
    if (text.size() > 2 && ((text.front() == '{' && text.back() == '}') || (text.front() == '(' && text.back() == ')')))
        text = text.substr(1, text.size() - 2);
    std::string digits(text);
    // Hyphens go from the back so that the earlier places stay right. If one is missing, more than
    // 32 characters remain and the text is refused.
    if (digits.size() == 36)
        for (const std::size_t place : {23, 18, 13, 8})
            if (digits[place] == '-') digits.erase(place, 1);
    if (digits.size() != 32) return std::nullopt;
    Guid guid;
    for (std::size_t i = 0; i < 16; i++) {
        const char* byte = digits.data() + 2 * i;
        // Both characters must be hex digits: "4g" stops after one and is refused.
        if (std::from_chars(byte, byte + 2, guid.bytes[i], 16).ptr != byte + 2) return std::nullopt;
    }
    return guid;
}

std::string ToText(const Guid& guid, std::string_view) {
    std::string text;
    for (std::size_t i = 0; i < 16; i++) {
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        text += "0123456789abcdef"[guid.bytes[i] >> 4];
        text += "0123456789abcdef"[guid.bytes[i] & 15];
    }
    return text;
}

}  // namespace game
