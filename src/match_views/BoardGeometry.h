#pragma once

#include "engine/Math.h"

/// Where everything stands on a board, measured from its middle. Points 0 to 11 run along the top from the right, 12 to
/// 23 along the bottom from the left; the player's bar is -1 and its tray 100, the opponent's 24 and 101.
namespace game::BoardGeometry {

inline constexpr float CheckerSize = 82, PointWidth = 88, PointLength = 416;

/// The place of a checker in a stack of that many, counted from the edge of the board: a high one moves closer
/// together.
engine::Vector2 PlaceOf(int point, int height, int count);
/// The middle of the area that belongs to a point, and its size.
engine::Rectangle AreaOf(int point);
bool IsTop(int point);
bool IsBar(int point);
bool IsTray(int point);

}  // namespace game::BoardGeometry
