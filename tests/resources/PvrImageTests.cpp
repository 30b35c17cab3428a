/*
 * Checks that ReadPvr cuts and mirrors a picture as its metadata says and throws PictureError for
 * files it can't read. Both tests vary the 60 bytes that PvrFile makes without metadata.
 */
#include "resources/PvrImage.h"

#include <gmock/gmock.h>

#include "Pvr.h"

namespace game {

// An entry of the metadata: number, key, size of the content, content.
static std::string Block(std::uint32_t key, const std::string& content) {
    return BytesOf({0x03525650, key, static_cast<std::uint32_t>(content.size())}) + content;
}

TEST(PvrImageTests, PartIsCutOutAndTurnedAsTheFileSays) {
    constexpr std::uint32_t green = 0xFF02FF02, blue = 0xFF0202FF;
    const std::string unknown = Block(5, "any"), mirrored = Block(3, std::string("\1\0\0", 3));
    // Key 5 is skipped. The part {1, 0, 3, 2} starts in the green half and is 3 wide. In the last
    // case the pixel at x 2 is blue, though mirroring first would put green there: cutting comes
    // before turning.
    const struct {
        std::string metadata;
        int width;
        std::uint32_t first, last;
    } cases[] = {
        {"", 4, green, blue},
        {unknown + mirrored, 4, blue, green},
        {Block(0, BytesOf({1, 0, 3, 2, 0, 0})), 3, green, blue},
        {Block(0, BytesOf({2, 2, 1, 1})) + mirrored, 1, blue, blue},
    };
    for (const auto& [metadata, width, first, last] : cases) {
        const engine::Picture picture = ReadPvr(PvrFile(pvr::PixelFormat::ETC1, metadata));
        EXPECT_EQ(picture.width, width);
        EXPECT_EQ(picture.pixels.front(), first) << metadata.size();
        EXPECT_EQ(picture.pixels.back(), last) << metadata.size();
    }
}

TEST(PvrImageTests, WhatCannotBeReadIsRefused) {
    const std::string whole = PvrFile(pvr::PixelFormat::ETC1, "");
    // 51 bytes break the header and 59 the block. In the last file 3 + 0xFFFFFFFF would wrap to 2
    // in 32 bits and seem to fit.
    const std::string files[] = {"",
                                 whole.substr(0, 51),
                                 whole.substr(0, 59),
                                 "GIF8" + whole.substr(4),
                                 PvrFile(pvr::PixelFormat::ASTC_6x6, ""),
                                 PvrFile(pvr::PixelFormat::ETC1, BytesOf({0x03525650, 0, 0xFFFFFFF0})),
                                 PvrFile(pvr::PixelFormat::ETC1, Block(0, BytesOf({3, 0, 0xFFFFFFFF, 4})))};
    for (const std::string& file : files) EXPECT_THROW(ReadPvr(file), engine::PictureError) << file.size();
}

}  // namespace game
