/*
 * Turns a point's number, and a height in its stack, into coordinates around the board's middle,
 * where the top half has positive y. Both halves share one calculation, and the sign from IsTop
 * mirrors it.
 */
#include "match_views/BoardGeometry.h"

#include <algorithm>

#include "match/Board.h"

namespace game::BoardGeometry {

using engine::Vector2;

namespace {

constexpr float Edge = 486, BarX = -52, TrayX = 570, FirstColumn = -578, RightHalf = 84;
constexpr float BarStart = 86, BarRoom = 210, TrayStart = 472, SideHeight = 25;

float ColumnX(int point) {
    // Point 0 gets column 11 at x 474, and points 11 and 12 share column 0 at -578.
    const int column = point < 12 ? 11 - point : point - 12;
    return FirstColumn + PointWidth * static_cast<float>(column) + (column < 6 ? 0 : RightHalf);
}

}  // namespace

bool IsBar(int point) { return point == Board::AllyBarIndex || point == Board::EnemyBarIndex; }
bool IsTray(int point) { return point == Board::AllyOutIndex || point == Board::EnemyOutIndex; }
bool IsTop(int point) {
    return point == Board::EnemyBarIndex || point == Board::EnemyOutIndex || (point >= 0 && point < 12);
}

Vector2 PlaceOf(int point, int height, int count) {
    const float side = IsTop(point) ? 1 : -1, level = static_cast<float>(height);
    const auto step = [count](float room, float usual) {
        // Five checkers on a point keep the full 82, as 334 / 4 is more; six close up to 334 / 5 =
        // 66.8. A single one must not divide by zero.
        return count > 1 ? std::min(usual, (room - CheckerSize) / static_cast<float>(count - 1)) : usual;
    };
    if (IsTray(point)) return {TrayX, side * (TrayStart - SideHeight / 2 - level * SideHeight)};
    if (IsBar(point)) return {BarX, side * (BarStart + level * step(BarRoom, CheckerSize))};
    return {ColumnX(point), side * (Edge - CheckerSize / 2 - level * step(PointLength, CheckerSize))};
}

engine::Rectangle AreaOf(int point) {
    const bool isTop = IsTop(point);
    const auto area = [isTop](float x, float width, float from, float to) {
        // Below, 30 to 486 becomes -486 to -30, so y is still the smaller edge.
        return engine::Rectangle{x - width / 2, isTop ? from : -to, width, to - from};
    };
    if (IsTray(point)) return area(TrayX, 104, 60, Edge);
    if (IsBar(point)) return area(BarX, RightHalf, 45, 300);
    return area(ColumnX(point), PointWidth, 30, Edge);
}

}  // namespace game::BoardGeometry
