#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

namespace engine {

class PictureError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Pixels in memory, top row first, each 0xAARRGGBB with the colours already multiplied by alpha.
struct Picture {
    int width = 0, height = 0;
    std::vector<std::uint32_t> pixels;

    Picture() = default;
    Picture(int width, int height, std::uint32_t pixel = 0)
        : width(width), height(height), pixels(static_cast<std::size_t>(width) * height, pixel) {}

    std::uint32_t& at(int x, int y) { return pixels[static_cast<std::size_t>(y) * width + x]; }
    std::uint32_t at(int x, int y) const { return pixels[static_cast<std::size_t>(y) * width + x]; }
};

/// Reads a PNG or JPEG file; throws PictureError when it is damaged or something else.
Picture DecodePicture(std::span<const std::byte> file);
std::vector<std::byte> EncodePng(const Picture& picture);

/// A picture's file: on the disk or, without a path, in memory.
struct PictureFile {
    std::string path, content{};

    /// Throws PictureError when it can't be read.
    Picture Read() const;
};
void WritePicture(const Picture& picture, const std::string& path);

/// Half as wide and high, each pixel the mean of four. Needs no memory beside the picture's own.
Picture Halved(Picture picture);

}  // namespace engine
