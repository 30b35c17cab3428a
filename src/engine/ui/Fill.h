#pragma once

#include <array>
#include <vector>

#include "engine/Math.h"

namespace engine {

enum class FillKind { None, Horizontal, Vertical, Radial };

/// Triangles and rectangles that cover a share of a square from (0, 0) to (1, 1): from the left, from the bottom, or
/// clockwise from the top; reversed from the other end.
std::vector<std::vector<Vector2>> FillShapes(FillKind kind, float amount, bool isReversed);

}  // namespace engine
