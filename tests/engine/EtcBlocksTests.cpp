/*
 * Decodes single ETC blocks, one for each way a block can describe its pixels, and compares the
 * corners with known colours. A second test covers pictures whose sides aren't multiples of four.
 */
#include "engine/render/EtcBlocks.h"

#include <gmock/gmock.h>

namespace engine {

/// "0AFF" as two bytes.
static std::vector<std::byte> Bytes(const std::string& digits) {
    // Expects an even number of hexadecimal digits, as two make a byte.
    std::vector<std::byte> bytes;
    for (std::size_t i = 0; i < digits.size(); i += 2)
        bytes.push_back(static_cast<std::byte>(std::stoi(digits.substr(i, 2), nullptr, 16)));
    return bytes;
}

/// What graphics cards make of the same blocks.
TEST(EtcBlocksTests, EachWayToPaintGivesTheCardsColours) {
    using enum EtcFormat;
    const struct {
        const char* way;
        EtcFormat format;
        const char* block;
        std::vector<std::uint32_t> corners;
    } cases[] = {
        {"two halves", Rgb, "77A6E094AC5DA78E", {0xFF6598DC, 0xFF8F7E18, 0xFF3B6EB2, 0xFF271600}},
        {"the second half by its difference",
         Rgb,
         "FD93CA6BF9A98A95",
         {0xFFD56AA4, 0xFFF287C1, 0xFFDEA4D5, 0xFFCA90C1}},
        {"one colour and three shades", Rgb, "140898CE4C136489", {0xFF705FA3, 0xFF880088, 0xFFC2B1F5, 0xFF880088}},
        {"two colours in two shades", Rgb, "A004A8FE4836346E", {0xFF5B1728, 0xFF2D0000, 0xFF2D0000, 0xFF5B1728}},
        {"a slope", Rgb, "6A98F983B8C80015", {0xFFD7186D, 0xFF399167, 0xFF36065B, 0xFF007F55}},
        {"a hole", RgbWithHoles, "7E6E165021E13458", {0x00000000, 0xFFA7963C, 0xFF98882D, 0xFF6B5A00}},
        {"alpha", Rgba, "B88D37951887AE2139149D8693FAB631", {0xA8390D00, 0xFF139B00, 0xA8379015, 0xA80D6600}},
    };
    for (const auto& [way, format, block, corners] : cases) {
        const Picture picture = DecodeEtc(format, 4, 4, Bytes(block));
        // A block is halved either across or down, and in both cases (0, 0) and (3, 3) lie in
        // different halves, so the corners show both.
        EXPECT_EQ((std::vector{picture.at(0, 0), picture.at(3, 0), picture.at(0, 3), picture.at(3, 3)}), corners)
            << way;
    }
}

TEST(EtcBlocksTests, PicturesNeedNotFillTheirBlocks) {
    const std::string block = "77A6E094AC5DA78E";
    // Five by three pixels take two blocks side by side, and x = 4 is the first column of the
    // second. Five by five would take four, so the same 16 bytes are too few and must be refused.
    const Picture picture = DecodeEtc(EtcFormat::Rgb, 5, 3, Bytes(block + block));
    EXPECT_EQ(picture.at(4, 0), picture.at(0, 0));
    EXPECT_THROW(DecodeEtc(EtcFormat::Rgb, 5, 5, Bytes(block + block)), PictureError);
}

}  // namespace engine
