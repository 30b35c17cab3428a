/*
 * Builds small PVR files in memory for the tests, with metadata that the caller may add.
 */
#pragma once

#include <string>
#include <vector>

#include "resources/pvr/PixelFormat.h"

namespace game {

inline std::string BytesOf(const std::vector<std::uint32_t>& numbers) {
    std::string bytes;
    // Lowest byte first.
    for (const std::uint32_t number : numbers)
        for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(number >> shift);
    return bytes;
}

/// 4 x 4 pixels: green in the left half, blue in the right one.
inline std::string PvrFile(pvr::PixelFormat format, const std::string& metadata = "") {
    const auto metadataSize = static_cast<std::uint32_t>(metadata.size());
    // Thirteen numbers make a header of 52 bytes, and one block of 8 bytes ends the file. Its
    // length is given, since it contains zeros.
    return BytesOf({0x03525650, 0, static_cast<std::uint32_t>(format), 0, 0, 0, 4, 4, 1, 1, 1, 1, metadataSize}) +
           metadata + std::string("\x00\xF0\x0F\x00\x00\x00\x00\x00", 8);
}

}  // namespace game
