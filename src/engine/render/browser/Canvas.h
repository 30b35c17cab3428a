/*
 * Converts pixels in place between the canvas's layout and the engine's, which has blue in the
 * lowest byte and colours multiplied by alpha.
 */
#pragma once

#include "engine/render/Picture.h"

namespace engine {

/// Pixels of a canvas have red first, and their colours aren't multiplied by alpha.
inline void FromCanvas(Picture& picture) {
    for (std::uint32_t& pixel : picture.pixels) {
        const std::uint32_t r = pixel & 255, g = pixel >> 8 & 255, b = pixel >> 16 & 255, a = pixel >> 24;
        // Adding 127 rounds to the nearest: 200 at alpha 128 becomes 100.
        const auto part = [a](std::uint32_t value) { return a == 255 ? value : (value * a + 127) / 255; };
        pixel = a << 24 | part(r) << 16 | part(g) << 8 | part(b);
    }
}

inline void ToCanvas(Picture& picture) {
    for (std::uint32_t& pixel : picture.pixels) {
        const std::uint32_t r = pixel >> 16 & 255, g = pixel >> 8 & 255, b = pixel & 255, a = pixel >> 24;
        // Alpha 0 would divide by zero. Rounding loses a little: that 100 comes back as 199.
        const auto part = [a](std::uint32_t value) { return a == 0 ? 0 : (value * 255 + a / 2) / a; };
        pixel = a << 24 | part(b) << 16 | part(g) << 8 | part(r);
    }
}

}  // namespace engine
