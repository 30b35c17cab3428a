#include <algorithm>
#include <bit>
#include <functional>
#include <utility>
#include <vector>

#include "engine/platform/Codecs.h"

namespace engine {
namespace {

/// A deflate stream with the letters that every reader knows.
class DeflateStream {
public:
    void Number(unsigned number, int bits) {
        for (int i = 0; i < bits; ++i, ++_bits) {
            if (_bits % 8 == 0) text += '\0';
            text.back() = static_cast<char>(text.back() | (number >> i & 1) << _bits % 8);
        }
    }
    /// A byte, 256 for the end, or a length.
    void Letter(unsigned letter) {
        if (letter < 144)
            Code(48 + letter, 8);
        else if (letter < 256)
            Code(256 + letter, 9);
        else if (letter < 280)
            Code(letter - 256, 7);
        else
            Code(letter - 88, 8);
    }
    /// The same as so far back.
    void Repeat(unsigned length, unsigned distance) {
        const auto [lengthCode, lengthBits] = Rounded(length - 3, 3);
        Letter(257 + lengthCode);
        Number(length - 3, lengthBits);
        const auto [distanceCode, distanceBits] = Rounded(distance - 1, 2);
        Code(distanceCode, 5);
        Number(distance - 1, distanceBits);
    }

    std::string text;

private:
    /// Its highest bits as a code, and how many others follow.
    static std::pair<unsigned, int> Rounded(unsigned number, int highest) {
        const int rest = std::max(0, static_cast<int>(std::bit_width(number)) - highest);
        return {(rest << (highest - 1)) + (number >> rest), rest};
    }
    /// Codes begin with their highest bit.
    void Code(unsigned code, int bits) {
        while (bits-- > 0) Number(code >> bits, 1);
    }

    std::size_t _bits = 0;
};

}  // namespace

std::string Deflate(std::string_view bytes) {
    // A length of 258 would have a code of its own.
    constexpr std::size_t shortest = 3, longest = 257, farthest = 32768;
    DeflateStream stream;
    stream.Number(0b011, 3);
    // Where such three bytes stood last, or others.
    std::vector<std::size_t> places(1 << 15);
    for (std::size_t at = 0; at < bytes.size();) {
        const std::size_t hash = std::hash<std::string_view>()(bytes.substr(at, shortest));
        const std::size_t before = std::exchange(places[hash % places.size()], at);
        std::size_t length = 0;
        if (at > before && at - before <= farthest)
            while (length < longest && at + length < bytes.size() && bytes[at + length] == bytes[before + length])
                ++length;
        if (length < shortest) {
            stream.Letter(static_cast<unsigned char>(bytes[at++]));
        } else {
            stream.Repeat(static_cast<unsigned>(length), static_cast<unsigned>(at - before));
            at += length;
        }
    }
    stream.Letter(256);
    return stream.text;
}

}  // namespace engine
