/*
 * Checks a backend response for the event and returns a text on the first problem found, or an
 * empty one if there is none. It goes from the whole to the parts: the totals and each level's
 * rewards, then the current level's number and grid, its tiles, and last the elements laid on
 * them. The order matters, because later steps index with sizes that earlier ones have confirmed.
 */
#include "backend/records/treasureportal/TreasurePortalConfigurationResponse.h"
#include "backend/records/treasureportal/TreasurePortalLevelConfigurationResponse.h"
#include "events/treasure_portal/module/Models.h"
#include "util/Format.h"

namespace game::treasureportal {

static std::string Validate(const PositionData& tile, const Point& place) {
    // Relies on the order of the enum: a state declared outside this span is refused.
    if (tile.State < PositionState::Interactable || tile.State > PositionState::Locked)
        return Format("Tile type ({0}) is not handled", tile.State);
    if (tile.HitsLeft < 0) return "A tile cannot have hit count smaller than 0.";
    if (tile.HitsLeft > 0 && tile.State == PositionState::Opened) return "A tile cannot have hits left and be opened.";
    // Together with the check above, this ties hits to state for interactable and opened tiles. A
    // locked one passes with hits left or without.
    if (tile.HitsLeft == 0 && tile.State == PositionState::Interactable)
        return Format("A tile ({0}, {1}) in current level cannot have 0 hit count and be interactable.", place.X,
                      place.Y);
    return "";
}

std::string Validate(const TreasurePortalLevelConfigurationResponse& level, int totalLevels) {
    // Levels count from 1 here: of 5 levels, 1 to 5 pass, while 0 and 6 are refused.
    if (level.Level < 1 || level.Level > totalLevels)
        return Format("Current Level ({0} - 1index) cannot exceed the size of Total Levels ({1})", level.Level,
                      totalLevels);
    const auto [width, height] = level.GridSize;
    if (width < 1 || height < 1) return "Grid size (x, y) components must be a positive integer.";
    // Multiplied in 64 bits, since 70000 by 70000 is 4,900,000,000 and would overflow a 32-bit
    // int.
    const std::int64_t size = std::int64_t{width} * height, tiles = level.GridData.size();
    if (tiles != size)
        return Format("The amount of tiles sent does not match the size of the grid. Linear Grid Size: {0}, Tiles: {1}",
                      size, tiles);

    std::vector<bool> isOccupied;
    for (const PositionData& tile : level.GridData) {
        // The number of tiles taken in so far is the index of this one, row by row. In a grid 5
        // wide, index 7 is the place (7 % 5, 7 / 5) = (2, 1).
        const int index = static_cast<int>(isOccupied.size());
        if (std::string problem = Validate(tile, {index % width, index / width}); !problem.empty()) return problem;
        // A locked tile counts as taken from the start, so no element may cover it.
        isOccupied.push_back(tile.State == PositionState::Locked);
    }

    if (level.Elements.empty()) return "Placement must have at least one item for a valid level.";
    for (const ElementData& element : level.Elements) {
        if (element.Points.empty()) return "A placement must cover a tile.";
        for (const auto& [x, y] : element.Points) {
            // Has to come before the lookup: in a grid 5 wide, (5, 0) would otherwise pass for
            // index 5, which is (0, 1).
            if (x < 0 || y < 0 || x >= width || y >= height)
                return Format("A placement must lie within the grid. Coordinate: ({0}, {1})", x, y);
            if (isOccupied[y * width + x])
                return Format(
                    "Cannot have a placement that overlaps with an already occupied tile. Coordinate: ({0}, {1})", x,
                    y);
            // Marked at once, so a point listed twice is refused, whether in another element or in
            // the same one.
            isOccupied[y * width + x] = true;
        }
    }
    return "";
}

std::string Validate(const TreasurePortalConfigurationResponse& configuration) {
    if (configuration.Duration < 0) return "Duration cannot be negative.";
    if (configuration.CollectedItems < 0) return "Player Resources cannot be negative.";
    // With 0 levels and no rewards this passes, but then no level number can pass the range check
    // later.
    if (static_cast<int>(configuration.Rewards.size()) != configuration.TotalLevelsAmount)
        return "There must be a rewards array for each level";
    for (std::size_t level = 0; level < configuration.Rewards.size(); ++level) {
        const std::size_t rewards = configuration.Rewards[level].Rewards.size();
        if (rewards == 0)
            return Format("All levels must have rewards. Did not find rewards array in level index {0}", level);
        if (rewards > 3) return "Client does not accept more than 3 rewards.";
    }
    return Validate(*configuration.LevelConfiguration, configuration.TotalLevelsAmount);
}

}  // namespace game::treasureportal
