/*
 * Converts between window pixels and world units about the window's middle, both ways by one
 * scale; a window of 2400 x 1080 has scale 1 and shows 2400 units across.
 */
#include "engine/ui/Screen.h"

#include <algorithm>

namespace engine {

Screen& Screen::current() {
    static Screen screen;
    return screen;
}

float Screen::scale() const { return std::min(width / 1920.f, height / 1080.f); }

Rectangle Screen::world() const {
    const Vector2 size = Vector2(width, height) * (1 / scale());
    return {-size.x / 2, -size.y / 2, size.x, size.y};
}

Vector2 Screen::ToWorld(Vector2 pixel) const { return (pixel - Vector2(width, height) * .5f) * (1 / scale()); }

Vector2 Screen::ToPixels(Vector2 point) const { return point * scale() + Vector2(width, height) * .5f; }

}  // namespace engine
