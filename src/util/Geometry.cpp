/*
 * Scales a point's offset from the ellipse's centre by the axes and tests it against the unit
 * circle, ignoring z.
 */
#include "util/Geometry.h"

namespace game {

bool PointIsInsideTheEllipse(const Ellipse& ellipse, engine::Vector2 point, engine::Vector3 parentPosition) {
    const engine::Vector3 distance = engine::Vector3(point) - (parentPosition + ellipse.Origin);
    // With MinorAxisX 4, a point level with the centre passes up to 4 away in x.
    const double x = distance.x / ellipse.MinorAxisX, y = distance.y / ellipse.MajorAxisY;
    return x * x + y * y <= 1;
}

}  // namespace game
