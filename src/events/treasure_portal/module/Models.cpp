/*
 * Turns a level's record into the state that is played. The tiles are read first, then the
 * treasures are built over them: the shape of the occupied places decides how a treasure is turned
 * and which list of pictures it draws from. Random choices are seeded from the record, so the same
 * record gives the same turns and pictures again.
 */
#include "events/treasure_portal/module/Models.h"

#include <algorithm>
#include <random>

#include "backend/records/treasureportal/TreasurePortalLevelConfigurationResponse.h"
#include "engine/Log.h"
#include "engine/render/Sprite.h"
#include "events/treasure_portal/module/Themes.h"

namespace game::treasureportal {

static LayoutOrientation OrientationOf(const std::vector<Point>& places) {
    // Compares the spans between the outermost places, so there must be at least one. Three places
    // in a row from x 1 to 3 give width 2 and height 0, which is horizontal; a single place gives
    // 0 and 0 and is square.
    const auto [left, right] = std::ranges::minmax(places, {}, &Point::X);
    const auto [top, bottom] = std::ranges::minmax(places, {}, &Point::Y);
    const int width = right.X - left.X, height = bottom.Y - top.Y;
    if (width == height) return LayoutOrientation::Square;
    return width > height ? LayoutOrientation::Horizontal : LayoutOrientation::Vertical;
}

Placement::Placement(const ElementData& element, int index)
    : OccupiedCoordinates(element.Points), Orientation(OrientationOf(element.Points)), Index(index) {
    // The fixed seed keeps a treasure from turning when the level is built again. A horizontal one
    // gets 90 or 270, a vertical one 0 or 180.
    std::mt19937 random(index * element.Points.size());
    if (Orientation == LayoutOrientation::Square)
        Rotation = 90 * (random() % 4);
    else
        Rotation = 180 * (random() % 2) + (Orientation == LayoutOrientation::Horizontal ? 90 : 0);
}

namespace {

/// Gives treasures their pictures: each its own, as far as there are enough.
class PlacementViews {
public:
    PlacementViews(const std::vector<std::string_view>& names, const char* kind, int level)
        : _names(names), _kind(kind) {
        std::ranges::shuffle(_names, std::mt19937(level));
    }

    void Dress(Placement& placement) {
        // With three names the warning comes at the fourth treasure, which starts the shuffled
        // list again, and next at the seventh.
        if (_next > 0 && _next % _names.size() == 0)
            engine::LogWarning("Not enough views were defined for " + _kind +
                               " placements, system has to repeat the same sprite.");
        const std::string picture = "dig/" + std::string(_names[_next++ % _names.size()]);
        placement.OpenedView = engine::Sprite::Find(picture);
        placement.ClosedView = engine::Sprite::Find(picture + "-closed");
    }

private:
    std::vector<std::string_view> _names;
    std::string _kind;
    std::size_t _next = 0;
};

}  // namespace

Level::Level(const TreasurePortalLevelConfigurationResponse& response)
    : Width(response.GridSize.Width), Height(response.GridSize.Height), Theme(&FindLevelTheme(response.Theme)) {
    for (const PositionData& tile : response.GridData) {
        const int index = static_cast<int>(Tiles.size());
        // The record lists tiles row by row: with a width of 5, index 7 becomes column 2 of row 1.
        Tiles.push_back({tile.HitsLeft, static_cast<TileType>(tile.State), {index % Width, index / Width}});
    }

    PlacementViews square(Theme->SquarePlacementViews, "square", response.Level);
    PlacementViews elongated(Theme->ElongatedPlacementViews, "none square", response.Level);
    for (const ElementData& element : response.Elements) {
        Placement& placement = Placements.emplace_back(element, static_cast<int>(Placements.size()));
        // Needs the finished tile list. A treasure that was uncovered before counts as found from
        // the start.
        placement.IsFound = IsUncovered(placement);
        (placement.Orientation == LayoutOrientation::Square ? square : elongated).Dress(placement);
    }
}

bool Level::IsUncovered(const Placement& placement) const {
    return std::ranges::all_of(placement.OccupiedCoordinates,
                               [&](const Point& place) { return Tiles[CoordinateToIndex(place)].IsOpened(); });
}

// A level without treasures counts as won.
bool Level::IsWon() const { return std::ranges::all_of(Placements, &Placement::IsFound); }

}  // namespace game::treasureportal
