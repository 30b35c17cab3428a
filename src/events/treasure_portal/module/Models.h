#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "backend/records/treasureportal/Point.h"
#include "engine/assets/Assets.h"
#include "events/LayoutOrientation.h"
#include "events/TileType.h"
#include "events/treasureportal/RewardType.h"

/// The portal as it is played, made of what the server says. (x, y) is column x from the left in row y from the top.
namespace game::treasureportal {

struct ElementData;
struct LevelTheme;
struct TreasurePortalConfigurationResponse;
struct TreasurePortalLevelConfigurationResponse;

inline bool operator==(const Point& one, const Point& other) { return one.X == other.X && one.Y == other.Y; }

struct Tile {
    /// How many more it takes to open.
    int Hits = 0;
    TileType State = TileType::Interactable;
    Point Coordinates;

    bool IsOpened() const { return State == TileType::Opened; }
};

/// A treasure under the tiles.
struct Placement {
    Placement(const ElementData& element, int index);

    std::vector<Point> OccupiedCoordinates;
    LayoutOrientation Orientation = LayoutOrientation::Square;
    /// Degrees for a picture that is drawn standing; the same whenever the level is seen. Pictures of long treasures
    /// lie already.
    int Rotation = 0;
    /// Whole, and the hollow that it leaves.
    engine::SpritePtr OpenedView, ClosedView;
    bool IsFound = false;
    /// Its place in the level.
    int Index = 0;
};

struct Level {
    /// Of a record that is valid.
    explicit Level(const TreasurePortalLevelConfigurationResponse& response);

    int Width = 0, Height = 0;
    const LevelTheme* Theme;
    /// Row by row.
    std::vector<Tile> Tiles;
    std::vector<Placement> Placements;

    int CoordinateToIndex(const Point& coordinates) const { return coordinates.Y * Width + coordinates.X; }
    /// All places of the treasure are open.
    bool IsUncovered(const Placement& placement) const;
    bool IsWon() const;
};

struct Reward {
    RewardType Type = RewardType::Coins;
    std::int64_t Amount = 0;
    /// Null when there is no picture for it.
    engine::SpritePtr View;
};

/// What a record breaks of the rules that the portal relies on; empty when it can be played.
std::string Validate(const TreasurePortalConfigurationResponse& configuration);
std::string Validate(const TreasurePortalLevelConfigurationResponse& level, int totalLevels);

}  // namespace game::treasureportal
