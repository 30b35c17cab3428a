#include "engine/render/Picture.h"

#include <algorithm>

namespace engine {

Picture Halved(const Picture& picture) {
    Picture half(std::max(1, (picture.width + 1) / 2), std::max(1, (picture.height + 1) / 2));
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            const int right = std::min(2 * x + 1, picture.width - 1), below = std::min(2 * y + 1, picture.height - 1);
            const std::uint32_t four[] = {picture.at(2 * x, 2 * y), picture.at(right, 2 * y), picture.at(2 * x, below),
                                          picture.at(right, below)};
            std::uint64_t sum = 0x0002'0002'0002'0002;
            for (const std::uint64_t pixel : four) sum += (pixel & 0xFF00FF) | (pixel & 0xFF00FF00) << 24;
            sum = sum >> 2 & 0x00FF'00FF'00FF'00FF;
            half.at(x, y) = static_cast<std::uint32_t>((sum & 0xFF00FF) | sum >> 24);
        }
    }
    return half;
}

}  // namespace engine
