#pragma once

#include "engine/Math.h"

namespace engine {

/// How the world, in pixels of a 1920 x 1080 screen, lies in the window: as large as it fits, its middle in the middle.
/// A wider or higher window shows more of it.
struct Screen {
    static Screen& current();

    int width = 1920, height = 1080;
    /// What no notch or rounded corner covers, in pixels from the bottom left corner.
    Rectangle safeArea{0, 0, 1920, 1080};

    /// Pixels to one of the world.
    float scale() const;
    /// What is to be seen of the world.
    Rectangle world() const;
    Vector2 ToWorld(Vector2 pixel) const;
    Vector2 ToPixels(Vector2 point) const;
};

}  // namespace engine
