/*
 * Shrinks a picture to half its size inside its own buffer, averaging blocks of two by two pixels.
 */
#include "engine/render/Picture.h"

#include <algorithm>

namespace engine {

Picture Halved(Picture picture) {
    const int width = (picture.width + 1) / 2, height = (picture.height + 1) / 2;
    // Each pixel takes the place of one that has been read already.
    std::uint32_t* half = picture.pixels.data();
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // The last column or row of an odd side is paired with itself: at width 5, x = 2 reads
            // column 4 twice.
            const int right = std::min(2 * x + 1, picture.width - 1), below = std::min(2 * y + 1, picture.height - 1);
            const std::uint32_t four[] = {picture.at(2 * x, 2 * y), picture.at(right, 2 * y), picture.at(2 * x, below),
                                          picture.at(right, below)};
            // Each channel gets 16 bits, so four of them can't overflow into the next. The 2
            // rounds: 1 + 1 + 2 + 2 gives 8 >> 2 = 2.
            std::uint64_t sum = 0x0002'0002'0002'0002;
            for (const std::uint64_t pixel : four) sum += (pixel & 0xFF00FF) | (pixel & 0xFF00FF00) << 24;
            sum = sum >> 2 & 0x00FF'00FF'00FF'00FF;
            *half++ = static_cast<std::uint32_t>((sum & 0xFF00FF) | sum >> 24);
        }
    }
    // Only now, since at() finds rows by the old width.
    picture.width = width;
    picture.height = height;
    picture.pixels.resize(static_cast<std::size_t>(width) * height);
    return picture;
}

}  // namespace engine
