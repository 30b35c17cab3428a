/*
 * Maps theme names and reward types to the pictures and colours of the game. One constant table
 * serves the map and another the levels; both go through the same lookup, which falls back to the
 * first entry. The tables live as long as the program, which is why a level can keep a plain
 * pointer to its theme.
 */
#include "events/treasure_portal/module/Themes.h"

#include <algorithm>

#include "engine/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "util/Format.h"

namespace game::treasureportal {

namespace {

struct Theme {
    std::string_view Identifier;
    /// Hills in turn, for as many levels as there are.
    std::vector<std::string_view> Islands;
};

}  // namespace

static const std::vector<Theme> themes{{"vale", {"hill-1", "hill-2", "hill-3", "hill-4", "hill-5"}}};

// The picture lists are shuffled with the level number as seed, so reordering or extending one can
// change what existing levels show.
static const std::vector<LevelTheme> levelThemes{
    {"vale", {0, 0, 0, 0}, false, {"crown", "cup", "brooch"}, {"key", "scroll", "sword", "sceptre"}},
    {"harvest", {-.04f, .04f, .05f, 0}, true, {"cup", "brooch", "crown"}, {"scroll", "key", "sceptre", "sword"}},
    {"frost", {.05f, -.3f, .14f, 0}, true, {"brooch", "crown", "cup"}, {"sceptre", "sword", "key", "scroll"}},
};

template <class T>
static const T& FindTheme(const std::vector<T>& known, const std::string& identifier) {
    const auto theme = std::ranges::find(known, identifier, &T::Identifier);
    if (theme != known.end()) return *theme;
    engine::LogWarning("No theme configuration was found for " + identifier + ", reverting to default.");
    // Unknown names end here, so a table needs at least one entry.
    return known.front();
}

const LevelTheme& FindLevelTheme(const std::string& identifier) { return FindTheme(levelThemes, identifier); }

const engine::ComponentClass HueChangeThemeElement::type =
    engine::Describe<HueChangeThemeElement>("HueChangeThemeElement");

void Recolour(const engine::SceneObject& root, const LevelTheme& theme) {
    // Changes a copy, so the material that Find returns keeps its values. All elements under the
    // root share this one copy.
    const auto colours = std::make_shared<engine::Material>(*engine::Material::Find("hsv"));
    colours->vector("_HSVAAdjust", theme.Change);
    for (const auto* element : root.GetComponentsInChildren<HueChangeThemeElement>(true))
        element->object().GetComponent<engine::Image>()->material(colours);
}

std::vector<ChestViews> GetChestsViews(const std::string& identifier, int totalLevels) {
    const Theme& theme = FindTheme(themes, identifier);
    std::vector<ChestViews> chests;
    // Hills repeat when there are more levels than hills: with five, the sixth level has index 5,
    // and 5 % 5 gives the first hill again.
    for (int level = 0; level < totalLevels; ++level)
        chests.push_back({engine::Sprite::Find("dig/chest"), engine::Sprite::Find("coins/7"),
                          engine::Sprite::Find("dig/" + std::string(theme.Islands[level % theme.Islands.size()]))});
    return chests;
}

engine::SpritePtr GetRewardView(RewardType type) {
    switch (type) {
        case RewardType::Coins: return engine::Sprite::Find("coins/coin");
        case RewardType::Pickaxes: return engine::Sprite::Find("objects/pickaxe");
        case RewardType::Dynamites: return engine::Sprite::Find("objects/dynamite");
    }
    // Reached by a value outside the cases above; the caller gets null and has to do without a
    // picture.
    engine::LogWarning(Format("Reward Type {0} does not have a visual represenation on the client.", ToText(type)));
    return nullptr;
}

}  // namespace game::treasureportal
