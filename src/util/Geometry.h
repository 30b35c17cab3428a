#pragma once

#include "engine/Math.h"

namespace game {

/// Placed relative to a parent; the axes are full lengths.
struct Ellipse {
    engine::Vector3 Origin;
    float MinorAxisX = 0, MajorAxisY = 0;
};

/// Reaches twice as far as the ellipse in each direction: particles are drawn in from there.
bool PointIsInsideTheEllipse(const Ellipse& ellipse, engine::Vector2 point, engine::Vector3 parentPosition);

}  // namespace game
