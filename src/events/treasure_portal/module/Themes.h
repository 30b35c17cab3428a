#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Math.h"
#include "engine/assets/Assets.h"
#include "engine/scene/SceneObject.h"
#include "events/treasureportal/RewardType.h"

/// How the portal looks. The server names the themes; one that the game doesn't know looks like the first.
namespace game::treasureportal {

/// What stands on a hill of the map.
struct ChestViews {
    engine::SpritePtr Closed, Open, Island;
};

/// The chests of each level.
std::vector<ChestViews> GetChestsViews(const std::string& theme, int totalLevels);

struct LevelTheme {
    std::string_view Identifier;
    /// What is added to hue, saturation and value of meadow and hills.
    engine::Color Change;
    /// Treasures lie in frames.
    bool UseFrames;
    /// Names of treasures. Elongated ones are drawn lying.
    std::vector<std::string_view> SquarePlacementViews, ElongatedPlacementViews;
};

const LevelTheme& FindLevelTheme(const std::string& identifier);

/// Stands on a picture that wears the colours of the level.
class HueChangeThemeElement final : public engine::Component {
public:
    static const engine::ComponentClass type;
};
/// For all of them on the object and below it.
void Recolour(const engine::SceneObject& root, const LevelTheme& theme);

/// Null, with a warning, when the game has no picture for it.
engine::SpritePtr GetRewardView(RewardType type);

}  // namespace game::treasureportal
