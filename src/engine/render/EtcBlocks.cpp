/*
 * Decodes ETC pictures into pixels with premultiplied alpha. DecodeEtc() walks through the blocks
 * row by row and gives each to DecodeColours(), which reads from the bits which way of painting
 * applies and calls the matching Paint function. For Rgba, DecodeAlpha() then replaces the alpha.
 * Values may leave the range of 0 to 255 on the way, as PixelOf() clamps them at the end. Inside a
 * block pixels run down the columns, so pixel / 4 is x and pixel % 4 is y.
 */
#include "engine/render/EtcBlocks.h"

#include <algorithm>
#include <array>

namespace engine {
namespace {

struct Colour {
    int red = 0, green = 0, blue = 0, alpha = 255;

    // Shifts the three colours alike and leaves alpha alone. The sum isn't clamped.
    friend Colour operator+(Colour colour, int light) {
        return {colour.red + light, colour.green + light, colour.blue + light, colour.alpha};
    }
};

using Block = std::array<Colour, 16>;  // column by column

/// The bits of a block, counted from the last one.
class Bits {
public:
    // The first byte ends up on top, in bits 56 to 63. There must be at least 8 bytes.
    explicit Bits(std::span<const std::byte> bytes) {
        for (const std::byte byte : bytes.first(8)) _bits = _bits << 8 | static_cast<std::uint64_t>(byte);
    }

    int operator()(int first, int count) const { return static_cast<int>(_bits >> first & ((1u << count) - 1)); }
    /// What stands for a pixel, in two halves of the block.
    int choice(int pixel) const { return (*this)(pixel + 16, 1) << 1 | (*this)(pixel, 1); }

private:
    std::uint64_t _bits = 0;
};

/// A value of so many bits as one of eight: its first bits follow again.
int Widen(int value, int bits) { return value << (8 - bits) | value >> (2 * bits - 8); }

Colour Widen(int red, int green, int blue, int bits) {
    return {Widen(red, bits), Widen(green, bits), Widen(blue, bits)};
}

/// With holes, the third choice is one.
void Paint(Block& block, int pixel, const Bits& bits, const std::array<Colour, 4>& choices, bool hasHoles) {
    const int choice = bits.choice(pixel);
    // A hole has no colour either, not just no alpha.
    block[pixel] = hasHoles && choice == 2 ? Colour{0, 0, 0, 0} : choices[choice];
}

/// Two halves, each of one colour in four shades.
Block PaintHalves(const Bits& bits, const Colour& first, const Colour& second, bool hasHoles) {
    static constexpr int shades[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};
    // When set, the halves lie one above the other, otherwise side by side.
    const bool isSplitAcross = bits(32, 1);
    Block block;
    for (int pixel = 0; pixel < 16; ++pixel) {
        const bool isSecond = (isSplitAcross ? pixel % 4 : pixel / 4) >= 2;
        const Colour& colour = isSecond ? second : first;
        // Each half has its own row of shades, three bits from 37 for the first and from 34 for
        // the second.
        const auto& [small, large] = shades[bits(isSecond ? 34 : 37, 3)];
        // With holes the small step vanishes, so choice 0 is the plain colour, while choice 2, its
        // darker counterpart, is the hole. Without them, row 0 turns 100 into 102, 108, 98 and 92.
        const int faint = hasHoles ? 0 : small;
        Paint(block, pixel, bits, {colour + faint, colour + large, colour + -faint, colour + -large}, hasHoles);
    }
    return block;
}

constexpr int distances[8] = {3, 6, 11, 16, 23, 32, 41, 64};

Block PaintEach(const Bits& bits, const std::array<Colour, 4>& choices, bool hasHoles) {
    Block block;
    for (int pixel = 0; pixel < 16; ++pixel) Paint(block, pixel, bits, choices, hasHoles);
    return block;
}

/// One colour, and another in three shades.
Block PaintOneAndThree(const Bits& bits, bool hasHoles) {
    // Red is stored in two pieces, because the bits around them are taken up with pushing the red
    // sum out of range, which is how this way of painting is recognised.
    const Colour one = Widen(bits(59, 2) << 2 | bits(56, 2), bits(52, 4), bits(48, 4), 4);
    const Colour other = Widen(bits(44, 4), bits(40, 4), bits(36, 4), 4);
    // Bit 33 is skipped, as it has a meaning of its own in DecodeColours(). Bits 34 and 35 holding
    // 2 and bit 32 set give 5, a distance of 32.
    const int distance = distances[bits(34, 2) << 1 | bits(32, 1)];
    return PaintEach(bits, {one, other + distance, other, other + -distance}, hasHoles);
}

/// Two colours in two shades each. Their order is a bit too.
Block PaintTwoAndTwo(const Bits& bits, bool hasHoles) {
    const std::array<int, 3> first{bits(59, 4), bits(56, 3) << 1 | bits(52, 1), bits(51, 1) << 3 | bits(47, 3)};
    const std::array<int, 3> second{bits(43, 4), bits(39, 4), bits(35, 4)};
    // The lowest bit of the index isn't stored but follows from comparing red, then green, then
    // blue. It has to be done on the 4 bit values as they were read, and swapping the colours
    // changes the distance.
    const int distance = distances[bits(34, 1) << 2 | bits(32, 1) << 1 | (first >= second ? 1 : 0)];
    const Colour one = Widen(first[0], first[1], first[2], 4), other = Widen(second[0], second[1], second[2], 4);
    return PaintEach(bits, {one + distance, one + -distance, other + distance, other + -distance}, hasHoles);
}

/// From the colour of one corner towards those of two others.
Block PaintSlope(const Bits& bits) {
    // Red and blue have 6 bits, green has 7. Those of the corner are scattered, leaving gaps for
    // the bits that put the blue sum out of range.
    const Colour corner{Widen(bits(57, 6), 6), Widen(bits(56, 1) << 6 | bits(49, 6), 7),
                        Widen(bits(48, 1) << 5 | bits(43, 2) << 3 | bits(39, 3), 6)};
    const Colour right{Widen(bits(34, 5) << 1 | bits(32, 1), 6), Widen(bits(25, 7), 7), Widen(bits(19, 6), 6)};
    const Colour below{Widen(bits(13, 6), 6), Widen(bits(6, 7), 7), Widen(bits(0, 6), 6)};
    Block block;
    for (int pixel = 0; pixel < 16; ++pixel) {
        const auto at = [x = pixel / 4, y = pixel % 4](int from, int toRight, int toBelow) {
            // The other two colours belong to x = 4 and y = 4, just outside the block, so they
            // aren't fully reached along the edges. The 2 rounds to nearest: from 0 towards 100 on
            // the right, x = 3 gives (300 + 2) >> 2 = 75.
            return (x * (toRight - from) + y * (toBelow - from) + 4 * from + 2) >> 2;
        };
        block[pixel] = {at(corner.red, right.red, below.red), at(corner.green, right.green, below.green),
                        at(corner.blue, right.blue, below.blue)};
    }
    return block;
}

Block DecodeColours(const Bits& bits, bool canHaveHoles) {
    // Bit 33 has two meanings. Without holes in the format, a clear bit means that both colours
    // are given in full with 4 bits each. With them, it means that this block has holes, and the
    // second colour is always a difference.
    const bool isSecondGiven = !canHaveHoles && !bits(33, 1), hasHoles = canHaveHoles && !bits(33, 1);
    if (isSecondGiven)
        return PaintHalves(bits, Widen(bits(60, 4), bits(52, 4), bits(44, 4), 4),
                           Widen(bits(56, 4), bits(48, 4), bits(40, 4), 4), false);
    // The second colour is told by its difference. One that can't be stands for another way to paint.
    const auto second = [&](int first) {
        // Three bits with a sign, from -4 to 3: 5 stands for -3. A first value of 30 with a
        // difference of 3 gives 33, which 5 bits can't hold.
        const int difference = bits(first, 3);
        return bits(first + 3, 5) + difference - (difference >= 4 ? 8 : 0);
    };
    const auto canBe = [](int value) { return value >= 0 && value < 32; };
    const int red = second(56), green = second(48), blue = second(40);
    // The order matters: the first sum out of range decides, and the later ones are then made of
    // bits that mean something else.
    if (!canBe(red)) return PaintOneAndThree(bits, hasHoles);
    if (!canBe(green)) return PaintTwoAndTwo(bits, hasHoles);
    if (!canBe(blue)) return PaintSlope(bits);
    return PaintHalves(bits, Widen(bits(59, 5), bits(51, 5), bits(43, 5), 5), Widen(red, green, blue, 5), hasHoles);
}

// Overwrites the alpha of a block whose colours are already painted. A base of 200, a factor of 3
// and the step 14 give 242; a factor of 0 leaves the base everywhere. Pixel 0 has the highest
// three bits, from 45, and pixel 15 the lowest.
void DecodeAlpha(Block& block, const Bits& bits) {
    static constexpr int steps[16][8] = {
        {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12},
        {-2, -4, -6, -13, 1, 3, 5, 12}, {-3, -6, -8, -12, 2, 5, 7, 11},  {-3, -7, -9, -11, 2, 6, 8, 10},
        {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},  {-2, -6, -8, -10, 1, 5, 7, 9},
        {-2, -5, -8, -10, 1, 4, 7, 9},  {-2, -4, -8, -10, 1, 3, 7, 9},   {-2, -5, -7, -10, 1, 4, 6, 9},
        {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},
        {-3, -5, -7, -9, 2, 4, 6, 8}};
    for (int pixel = 0; pixel < 16; ++pixel)
        block[pixel].alpha = bits(56, 8) + bits(52, 4) * steps[bits(48, 4)][bits(45 - 3 * pixel, 3)];
}

std::uint32_t PixelOf(const Colour& colour) {
    const std::uint32_t alpha = std::clamp(colour.alpha, 0, 255);
    // Alpha is clamped first, since the colours are multiplied by it. Adding 127 rounds to
    // nearest: 200 at alpha 128 gives 25727 / 255 = 100.
    const auto part = [&](int value) { return (std::clamp(value, 0, 255) * alpha + 127) / 255; };
    return alpha << 24 | part(colour.red) << 16 | part(colour.green) << 8 | part(colour.blue);
}

}  // namespace

Picture DecodeEtc(EtcFormat format, int width, int height, std::span<const std::byte> blocks) {
    const std::size_t size = format == EtcFormat::Rgba ? 16 : 8;
    // Rounded up, so a width of 5 takes two blocks.
    const std::size_t across = (width + 3) / 4, down = (height + 3) / 4;
    // Sizes are tested first, which keeps `across` from being a zero divisor. Dividing the bytes,
    // rather than multiplying the counts, can't overflow. Surplus blocks are ignored.
    if (width <= 0 || height <= 0 || blocks.size() / size / across < down) throw PictureError("It isn't complete");
    Picture picture(width, height);
    for (std::size_t i = 0; i < across * down; ++i) {
        const std::span bytes = blocks.subspan(i * size, size);
        // The colours are the last 8 bytes of a block; with Rgba the 8 before them hold alpha.
        Block block = DecodeColours(Bits(bytes.last(8)), format == EtcFormat::RgbWithHoles);
        if (format == EtcFormat::Rgba) DecodeAlpha(block, Bits(bytes));
        const int left = static_cast<int>(i % across) * 4, top = static_cast<int>(i / across) * 4;
        // Blocks at the right and lower edges may reach beyond the picture, and those pixels are
        // dropped.
        for (int x = left; x < std::min(left + 4, width); ++x)
            for (int y = top; y < std::min(top + 4, height); ++y)
                picture.at(x, y) = PixelOf(block[(x - left) * 4 + y - top]);
    }
    return picture;
}

}  // namespace engine
