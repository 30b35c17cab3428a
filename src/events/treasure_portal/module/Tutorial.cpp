/*
 * Leads the player through up to three taps on the ground. Starting picks the places, hides the
 * listed objects and shows the first place; each tap clears its highlight and asks for the next,
 * until none is left and the hidden objects return. The tile's own click handler does the digging;
 * the one here just moves the tour on.
 */
#include "events/treasure_portal/module/Tutorial.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "events/treasure_portal/module/FeatureConfiguration.h"
#include "events/treasure_portal/module/UIView_Grid.h"

namespace game::treasureportal {

const engine::ComponentClass Tutorial::type = engine::Describe<Tutorial>(
    "Tutorial",
    {{"grid", &Tutorial::_grid}, {"hint", &Tutorial::_tapAnimation}, {"hides", &Tutorial::_hideDuringFlow}});

/// As many as the player has pickaxes for.
static std::vector<Point> PlacesToShow(const FeatureConfiguration& configuration) {
    constexpr int highlightCount = 3;
    const Level& level = *configuration.CurrentLevel();
    if (std::ranges::any_of(level.Tiles, &Tile::IsOpened)) return {};
    std::vector<Point> places;
    for (const Placement& treasure : level.Placements)
        places.insert(places.end(), treasure.OccupiedCoordinates.begin(), treasure.OccupiedCoordinates.end());
    // Two treasures of two and four places and five pickaxes give three places: both of the first
    // treasure and one of the second. Without pickaxes the list is empty, and the tour ends as
    // soon as it starts.
    const std::size_t count = std::min(highlightCount, configuration.PlayerResourcesLeft());
    places.resize(std::min(places.size(), count));
    // Reversed because the places are taken from the back.
    std::ranges::reverse(places);
    return places;
}

void Tutorial::StartTutorial(const FeatureConfiguration& configuration) {
    _places = PlacesToShow(configuration);
    object().SetActive(true);
    for (const auto& hidden : _hideDuringFlow) hidden->SetActive(false);
    ShowTutorialSegment();
}

/// In front of what dims the rest.
static void Lift(UIView_Tile& tile, bool isLifted) {
    auto* canvas = tile.object().GetComponent<engine::Canvas>();
    // The canvas stays on the tile and is found again next time; clearing the override is what
    // lowers the tile.
    if (!canvas) canvas = &tile.object().AddComponent<engine::Canvas>();
    canvas->sortingOrder(1);
    canvas->overridesSorting(isLifted);
}

void Tutorial::ShowTutorialSegment() {
    if (_places.empty()) return ExitTutorialFlow();
    UIView_Tile& tile = _grid->GetTile(_places.back());
    _places.pop_back();
    engine::SceneObject& hint = _tapAnimation->Copy(&tile.object());
    hint.SetActive(true);
    Lift(tile, true);
    _click = tile.Button().clicked([this, &tile, &hint](engine::Unit) {
        Lift(tile, false);
        hint.Destroy();
        // Stays last, since it replaces or ends the subscription whose handler is running here.
        ShowTutorialSegment();
    });
}

void Tutorial::ExitTutorialFlow() {
    _click.End();
    object().SetActive(false);
    for (const auto& hidden : _hideDuringFlow) hidden->SetActive(true);
}

}  // namespace game::treasureportal
