/*
 * Computes MD5 digests as hexadecimal text and wraps bytes in the Deflate format without making
 * them smaller. Md5() feeds whole blocks of 64 bytes to Mix(), which updates the four words of
 * state in place, then pads the remainder into one or two more. Deflate() shares nothing with
 * them.
 */
#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

#include "engine/platform/Codecs.h"

namespace engine {

/// Takes in 64 bytes.
static void Mix(std::array<std::uint32_t, 4>& state, const unsigned char* bytes) {
    static const std::array<std::uint32_t, 64> sines = [] {
        std::array<std::uint32_t, 64> table{};
        for (int i = 0; i < 64; ++i) table[i] = static_cast<std::uint32_t>(std::abs(std::sin(i + 1.)) * 4294967296.);
        return table;
    }();
    constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    auto [a, b, c, d] = state;
    for (int i = 0; i < 64; ++i) {
        const int round = i / 16;
        const std::uint32_t mixed = round == 0   ? (b & c) | (~b & d)
                                    : round == 1 ? (d & b) | (~d & c)
                                    : round == 2 ? b ^ c ^ d
                                                 : c ^ (b | ~d);
        constexpr int steps[] = {1, 5, 3, 7}, starts[] = {0, 1, 5, 0};
        // Every round visits the 16 words in an order of its own. In round 1, i = 16 gives (80 +
        // 1) % 16 = 1 and i = 17 gives 86 % 16 = 6.
        const unsigned char* word = bytes + 4 * ((steps[round] * i + starts[round]) % 16);
        // Low byte first, whatever the machine's own order. The last byte is widened before its
        // shift, which could otherwise reach the sign bit of an int.
        const std::uint32_t value = word[0] | word[1] << 8 | word[2] << 16 | std::uint32_t{word[3]} << 24;
        const std::uint32_t sum = a + mixed + sines[i] + value;
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, turns[round][i % 4]);
    }
    const std::uint32_t added[] = {a, b, c, d};
    for (int i = 0; i < 4; ++i) state[i] += added[i];
}

/// The browser has better digests, but not this one.
std::string Md5(std::string_view bytes) {
    std::array<std::uint32_t, 4> state{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    const auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
    const std::size_t whole = bytes.size() / 64 * 64;
    for (std::size_t at = 0; at < whole; at += 64) Mix(state, data + at);
    std::array<unsigned char, 128> end{};
    // The mark 0x80 and the length take 9 bytes, so a rest of 55 still fits into 64, while 56
    // needs a second block.
    const std::size_t rest = bytes.size() - whole, length = rest < 56 ? 64 : 128;
    std::copy_n(data + whole, rest, end.begin());
    end[rest] = 0x80;
    // The length counts bits, not bytes, and goes low byte first into the last 8 bytes.
    for (int i = 0; i < 8; ++i)
        end[length - 8 + i] = static_cast<unsigned char>(std::uint64_t{bytes.size()} * 8 >> 8 * i);
    for (std::size_t at = 0; at < length; at += 64) Mix(state, end.data() + at);

    std::string text;
    // Low byte first, but the high half of each byte before the low one: 0x67452301 becomes
    // "01234567".
    for (const std::uint32_t word : state)
        for (int i = 0; i < 4; ++i)
            for (const int shift : {8 * i + 4, 8 * i}) text += "0123456789abcdef"[word >> shift & 15];
    return text;
}

/// As blocks that aren't compressed: what the game sends this way is short.
std::string Deflate(std::string_view bytes) {
    std::string stream;
    // The body runs before the test, so that empty input still yields one final block, which a
    // reader needs to find the end.
    do {
        const std::string_view block = bytes.substr(0, 0xFFFF);
        bytes.remove_prefix(block.size());
        const auto size = static_cast<unsigned>(block.size());
        // Stored blocks end on whole bytes, so the header bits get a byte to themselves: 1 for the
        // last block, 0 for those before it.
        stream += bytes.empty() ? '\1' : '\0';
        // The size and its complement, each low byte first: 5 gives 05 00 FA FF. Two bytes are why
        // a block holds at most 0xFFFF.
        for (const unsigned part : {size, size >> 8, ~size, ~size >> 8}) stream += static_cast<char>(part);
        stream += block;
    } while (!bytes.empty());
    return stream;
}

}  // namespace engine
