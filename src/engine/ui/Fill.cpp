/*
 * Cuts the unit square down to the share of it that a fill shows, as polygons whose corners serve
 * as fractions of whatever area is drawn.
 */
#include "engine/ui/Fill.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

static std::vector<Vector2> Box(float left, float bottom, float right, float top) {
    return {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
}

/// Where the ray at that share of a turn, clockwise from the top, leaves the square.
static Vector2 RimPoint(float share) {
    const float angle = share * 2 * std::numbers::pi_v<float>;
    const Vector2 way{std::sin(angle), std::cos(angle)};
    // Stretches the direction until its longer part is a half: an eighth of a turn gives the
    // corner (1, 1).
    return Vector2(.5f, .5f) + way * (.5f / std::max(std::abs(way.x), std::abs(way.y)));
}

std::vector<std::vector<Vector2>> FillShapes(FillKind kind, float amount, bool isReversed) {
    amount = std::clamp(amount, 0.f, 1.f);
    if (kind == FillKind::None || amount >= 1) return {Box(0, 0, 1, 1)};
    if (amount <= 0) return {};
    if (kind == FillKind::Horizontal) return {isReversed ? Box(1 - amount, 0, 1, 1) : Box(0, 0, amount, 1)};
    if (kind == FillKind::Vertical) return {isReversed ? Box(0, 1 - amount, 1, 1) : Box(0, 0, 1, amount)};

    std::vector<std::vector<Vector2>> triangles;
    float from = 0;
    // Breaking at the square's corners keeps each outer edge straight. An amount of 0.5 gives
    // three triangles, ending at 0.125, 0.375 and 0.5.
    for (const float corner : {.125f, .375f, .625f, .875f, 1.f}) {
        const float to = std::min(corner, amount);
        Vector2 start = RimPoint(from), end = RimPoint(to);
        // Mirroring left and right turns clockwise into anticlockwise.
        if (isReversed) {
            start.x = 1 - start.x;
            end.x = 1 - end.x;
        }
        triangles.push_back({{.5f, .5f}, start, end});
        from = to;
        if (to == amount) break;
    }
    return triangles;
}

}  // namespace engine
