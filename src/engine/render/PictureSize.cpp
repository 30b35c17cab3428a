/*
 * Finds the size of a PNG, JPEG or WebP file from its header fields, without decoding pixels.
 * SizeOf reads the size, then looks for the file's end, then checks the limits.
 */
#include "engine/render/PictureSize.h"

#include <stdexcept>
#include <string>

#include "engine/platform/FileNumber.h"
#include "engine/render/Picture.h"

namespace engine {

/// One of its three kinds. The server sends it to browsers in place of larger files.
static std::pair<int, int> SizeOfWebP(std::string_view file) {
    const auto number = [&](std::size_t at, int size) { return static_cast<int>(FileNumber(file, at, size)); };
    constexpr int mask = 0x3FFF;
    const std::string_view kind = file.substr(12, 4);
    if (kind == "VP8X") return {number(24, 3) + 1, number(27, 3) + 1};
    // Both sides, less one, share a number, 14 bits each: 802915 is 49 << 14 | 99, so 100 x 50.
    if (kind == "VP8L") return {(number(21, 4) & mask) + 1, (number(21, 4) >> 14 & mask) + 1};
    // The upper two bits of each field are a scaling hint, not part of the size.
    return {number(26, 2) & mask, number(28, 2) & mask};
}

static std::pair<int, int> ReadSize(std::string_view file) {
    const auto number = [&](std::size_t at, int size) {
        int value = 0;
        // Highest byte first: 0x01 0x40 is 320. at() throws beyond the end, which also ends the
        // JPEG loop below.
        for (int i = 0; i < size; ++i) value = value << 8 | static_cast<unsigned char>(file.at(at + i));
        return value;
    };
    if (file.starts_with("\x89PNG")) return {number(16, 4), number(20, 4)};
    if (file.starts_with("RIFF")) return SizeOfWebP(file);
    if (!file.starts_with("\xFF\xD8")) throw PictureError("it is neither PNG nor JPEG nor WebP");
    // Skips from segment to segment: two bytes of marker, then a length that counts its own two
    // bytes.
    for (std::size_t at = 2;; at += 2 + number(at + 2, 2)) {
        const int marker = number(at, 2);
        // Multiples of four above 0xFFC0, such as the Huffman tables at 0xFFC4, are not frames and
        // hold no size.
        const bool isFrame = marker == 0xFFC0 || (marker > 0xFFC0 && marker <= 0xFFCF && marker % 4 != 0);
        if (isFrame) return {number(at + 7, 2), number(at + 5, 2)};
    }
}

/// A download may have been cut off.
static bool IsWhole(std::string_view file) {
    // The RIFF length leaves out the first eight bytes.
    if (file.starts_with("RIFF")) return file.size() >= FileNumber(file, 4, 4) + 8;
    return file.rfind(file.starts_with("\x89PNG") ? "IEND" : "\xFF\xD9") != file.npos;
}

void CheckSize(std::int64_t width, std::int64_t height) {
    constexpr int MaxSide = 8192;
    if (width <= 0 || height <= 0 || width > MaxSide || height > MaxSide)
        throw PictureError("its size is " + std::to_string(width) + " x " + std::to_string(height));
}

std::pair<int, int> SizeOf(std::string_view file) {
    // Reading past the end of a short file throws out_of_range, which becomes a PictureError here.
    try {
        const auto [width, height] = ReadSize(file);
        if (!IsWhole(file)) throw PictureError("its end is missing");
        CheckSize(width, height);
        return {width, height};
    } catch (const std::out_of_range&) {
        throw PictureError("its end is missing");
    }
}

}  // namespace engine
