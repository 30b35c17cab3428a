/*
 * Turns the bytes of a PVR file into a picture. ReadPvr checks the header, reads the metadata
 * blocks behind it, has the rest decoded as ETC blocks and lets Cut take out the atlas part and
 * undo any flips. Reads of numbers and blocks go through Part, so a truncated file ends in a
 * PictureError rather than a read past the end.
 */
#include "resources/PvrImage.h"

#include <array>
#include <optional>

#include "engine/render/EtcBlocks.h"
#include "resources/pvr/PixelFormat.h"
#include "resources/pvr/PvrMetaType.h"
#include "util/Format.h"

namespace game {
namespace {

using engine::Picture, engine::PictureError;

constexpr std::uint32_t Version = 0x03525650;
constexpr std::size_t HeaderSize = 52, BlockHeaderSize = 12;

std::string_view Part(std::string_view file, std::uint64_t offset, std::uint64_t size) {
    // Subtracting instead of adding offset and size keeps huge values from wrapping round. With 60
    // bytes, offset 52 and size 10, 10 > 8 throws.
    if (offset > file.size() || size > file.size() - offset) throw PictureError("It isn't complete");
    return file.substr(offset, size);
}

std::uint32_t NumberAt(std::string_view file, std::uint64_t offset) {
    std::uint32_t number = 0;
    const std::string_view bytes = Part(file, offset, 4);
    // Lowest byte first, so the loop starts at the last one: bytes 16, 1, 0, 0 give 272. The cast
    // keeps bytes above 127 from turning negative.
    for (int i = 3; i >= 0; --i) number = number << 8 | static_cast<unsigned char>(bytes[i]);
    return number;
}

/// What the file says beside the texture itself.
struct Metadata {
    /// Left, top, width and height.
    std::optional<std::array<std::uint32_t, 4>> part;
    bool isMirrored = false, isUpsideDown = false;
};

// Each block has a 12-byte header, with its key at 4 and its content size at 8. Unknown keys are
// skipped by size, and a later block of the same kind replaces an earlier one.
Metadata ReadMetadata(std::string_view blocks) {
    Metadata metadata;
    for (std::uint64_t offset = 0; offset < blocks.size();) {
        const std::uint32_t size = NumberAt(blocks, offset + 8);
        const std::string_view content = Part(blocks, offset + BlockHeaderSize, size);
        switch (static_cast<pvr::PvrMetaType>(NumberAt(blocks, offset + 4))) {
            case pvr::PvrMetaType::Atlas:
                if (size >= 16)
                    metadata.part = {NumberAt(content, 0), NumberAt(content, 4), NumberAt(content, 8),
                                     NumberAt(content, 12)};
                break;
            case pvr::PvrMetaType::Orientation:
                // Asks for three bytes, so a shorter block throws here and content[1] below is
                // within bounds.
                metadata.isMirrored = Part(content, 0, 3)[0] != 0;
                metadata.isUpsideDown = content[1] != 0;
                break;
            default: break;
        }
        // An orientation block with 3 bytes of content moves the offset by 15.
        offset += BlockHeaderSize + size;
    }
    return metadata;
}

engine::EtcFormat FormatOf(std::uint32_t pixelFormat) {
    switch (const auto format = static_cast<pvr::PixelFormat>(pixelFormat)) {
        case pvr::PixelFormat::ETC1:
        // ETC2 decoders also read ETC1 blocks, so both share one format.
        case pvr::PixelFormat::ETC2_RGB: return engine::EtcFormat::Rgb;
        case pvr::PixelFormat::ETC2_RGBA: return engine::EtcFormat::Rgba;
        case pvr::PixelFormat::ETC2_RGB_A1: return engine::EtcFormat::RgbWithHoles;
        default: throw PictureError(Format("Unsupported PixelFormat! {0}", format));
    }
}

Picture Cut(const Picture& whole, const Metadata& metadata) {
    const std::uint64_t wholeWidth = whole.width, wholeHeight = whole.height;
    const auto [left, top, width, height] = metadata.part.value_or(
        std::array{0u, 0u, static_cast<unsigned>(wholeWidth), static_cast<unsigned>(wholeHeight)});
    // The sums are made in 64 bits; in 32, a left of 4294967295 and a width of 2 would wrap to 1
    // and pass.
    if (width == 0 || height == 0 || left + std::uint64_t{width} > wholeWidth ||
        top + std::uint64_t{height} > wholeHeight)
        throw PictureError("Its atlas names a part that isn't there");
    Picture part(static_cast<int>(width), static_cast<int>(height));
    for (int y = 0; y < part.height; ++y)
        for (int x = 0; x < part.width; ++x)
            part.at(metadata.isMirrored ? part.width - 1 - x : x, metadata.isUpsideDown ? part.height - 1 - y : y) =
                whole.at(static_cast<int>(left) + x, static_cast<int>(top) + y);
    return part;
}

}  // namespace

Picture ReadPvr(const std::string& file) {
    if (NumberAt(file, 0) != Version) throw PictureError("It is no PVR file");
    constexpr std::uint32_t largest = 1 << 14;
    const std::uint32_t height = NumberAt(file, 24), width = NumberAt(file, 28), metadataSize = NumberAt(file, 48);
    // Sides up to 16384 pass. Checked before the decoder gets them, which also keeps the casts to
    // int in range.
    if (width > largest || height > largest) throw PictureError("It is too large");
    const Metadata metadata = ReadMetadata(Part(file, HeaderSize, metadataSize));
    // Part has already shown that the metadata fits, so this offset lies within the file.
    const std::string_view texture = std::string_view(file).substr(HeaderSize + metadataSize);
    return Cut(engine::DecodeEtc(FormatOf(NumberAt(file, 8)), static_cast<int>(width), static_cast<int>(height),
                                 std::as_bytes(std::span(texture))),
               metadata);
}

}  // namespace game
