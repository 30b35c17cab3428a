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
    std::vector<Point> OccupiedCoordinates;
    /// Degrees; the same whenever the level is seen.
    int Rotation = 0;
    engine::SpritePtr OpenedView, ClosedView;
    bool IsFound = false;
    /// Its place in the level.
    int Index = 0;

    LayoutOrientation Orientation() const;
};

struct Level {
    explicit Level(const TreasurePortalLevelConfigurationResponse& response);

    int Width = 0, Height = 0;
    std::string Theme;
    /// Row by row.
    std::vector<Tile> Tiles;
    std::vector<Placement> Placements;

    Tile& GetTile(const Point& coordinates) { return Tiles[coordinates.Y * Width + coordinates.X]; }
    bool IsWon() const;
};

struct Reward {
    RewardType Type = RewardType::Coins;
    std::int64_t Amount = 0;
};

/// What a configuration breaks of the rules that the portal relies on; empty when it can be played.
std::string Validate(const TreasurePortalConfigurationResponse& configuration);
std::string Validate(const TreasurePortalLevelConfigurationResponse& level);

}  // namespace game::treasureportal
