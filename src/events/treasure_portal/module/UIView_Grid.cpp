/*
 * Draws the ground of a level as two layers of copied templates, tiles and treasures, and reports
 * taps on tiles. Init rebuilds both layers from the level; after a hit, Update refreshes one tile
 * and then decides again which treasures can be seen. The views keep no game state of their own to
 * decide by: the level has to be changed first, and the grid then reads it. Views are stored in
 * the level's order, so an index in the level also finds its view.
 */
#include "events/treasure_portal/module/UIView_Grid.h"

#include <algorithm>
#include <random>

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "events/treasure_portal/module/Themes.h"
#include "resources/ISoundManager.h"
#include "util/Format.h"

namespace game::treasureportal {

const engine::ComponentClass UIView_Tile::type =
    engine::Describe<UIView_Tile>("UIView_Tile", {{"image", &UIView_Tile::_image},
                                                  {"button", &UIView_Tile::_button},
                                                  {"crumbs", &UIView_Tile::_crumbs},
                                                  {"turf", &UIView_Tile::_interactableState},
                                                  {"locked", &UIView_Tile::_lockedState},
                                                  {"stones", &UIView_Tile::_stones}});

const engine::ComponentClass UIView_Placement::type =
    engine::Describe<UIView_Placement>("UIView_Placement", {{"opened", &UIView_Placement::_opened},
                                                            {"closed", &UIView_Placement::_closed},
                                                            {"frame", &UIView_Placement::_frame}});

const engine::ComponentClass UIView_Grid::type =
    engine::Describe<UIView_Grid>("UIView_Grid", {{"tile", &UIView_Grid::_tile},
                                                  {"placement", &UIView_Grid::_placement},
                                                  {"tiles", &UIView_Grid::_tilesRoot},
                                                  {"placements", &UIView_Grid::_placementsRoot},
                                                  {"group", &UIView_Grid::_canvasGroup}});

static void Play(const char* sound) {
    Contexts::sharedInstance().dI().soundManager()->PlayOnce(sound, SoundGroup::SoundEffect);
}

void UIView_Tile::Init(const Tile& tile, std::function<void()> onInteract) {
    Show(tile);
    _image->object().SetActive(!tile.IsOpened());
    // The lock is remembered as it is now, and Update keeps this handler, so a tile whose lock
    // changes needs a new Init. A locked tile makes its sound but reports nothing.
    _click = _button->clicked([isLocked = tile.State == TileType::Locked, onInteract = std::move(onInteract)](auto) {
        Play(isLocked ? "tile_locked" : "tile_open");
        if (!isLocked) onInteract();
    });
}

void UIView_Tile::Show(const Tile& tile) {
    static std::minstd_rand random{std::random_device()()};
    _button->interactable(!tile.IsOpened());
    // An opened tile matches neither state and keeps its last picture, which is the one that sinks
    // away in Update. A tile that can still be dug draws its turf anew, so its look may change
    // with a hit.
    if (tile.State == TileType::Locked) _image->sprite(_lockedState);
    if (tile.State == TileType::Interactable) _image->sprite(_interactableState[random() % _interactableState.size()]);
    // The stones stand for the hits beyond the last one: with 3 hits left two are shown, with 1
    // none.
    for (int stone = 0; stone < static_cast<int>(_stones.size()); ++stone)
        _stones[stone]->SetActive(tile.State == TileType::Interactable && stone < tile.Hits - 1);
}

void UIView_Tile::Update(const Tile& tile) {
    constexpr float sinking = .12f, depth = 4;
    constexpr int crumbs = 3;
    Show(tile);
    _crumbs->Emit(crumbs);
    // Crumbs fly at any hit, but the turf goes with the one that opens the tile. Its image stays
    // active until the tween is over, or the sinking couldn't be seen.
    if (!tile.IsOpened()) return;
    const auto sink = [this](float share) {
        _image->alpha(1 - share);
        _image->transform().anchoredPosition({0, -depth * share});
    };
    engine::StartTween(object(), {{sinking, sink}}, [this] { _image->object().SetActive(false); });
}

/// Pictures of long ones lie.
static int AngleOf(const Placement& placement) {
    // Makes up for long pictures being drawn lying while Rotation assumes standing ones. A
    // horizontal treasure with 90 or 270 ends at 180 or 360 and still lies; a vertical one with 0
    // or 180 ends at 90 or 270 and stands.
    return placement.Rotation + (placement.Orientation == LayoutOrientation::Square ? 0 : 90);
}

void UIView_Placement::Init(const Placement& placement, bool hasFrame) {
    _frame->object().SetActive(hasFrame);
    _opened->sprite(placement.OpenedView);
    _closed->sprite(placement.ClosedView);
    const int angle = AngleOf(placement);
    // The size comes from the anchors, so the view must be laid over its tiles before this runs.
    engine::Vector2 size = transform().size();
    // At a quarter turn the picture's width runs along the height of the area, so the sides are
    // exchanged before the turn.
    if (angle % 180) std::swap(size.x, size.y);
    // Long ones fill all their places: their pictures are this high, and grow in length only.
    constexpr float longHeight = 150;
    const bool isLong = placement.Orientation != LayoutOrientation::Square;
    // A standing area of 100 by 300 becomes 300 by 100 after the exchange. The scale is 100 / 150,
    // the image is sized 450 by 150, and scaling brings it back to 300 by 100.
    const float scale = isLong ? size.y / longHeight : 1;
    for (engine::Image* image : {_opened.get(), _closed.get()}) {
        image->preservesAspect = !isLong;
        image->transform().size(size * (1 / scale));
        image->transform().localScale({scale, scale, 1});
        image->transform().localAngles({0, 0, static_cast<float>(angle)});
    }
    // A treasure found earlier starts as its hollow, without sound or fading.
    Show(placement.IsFound ? 1 : 0);
}

/// From the treasure to the hollow that it leaves.
void UIView_Placement::Show(float hollow) {
    constexpr float hollowAlpha = .65f;
    // Halfway through, the treasure and its frame are at .5 and the hollow at .325. The hollow
    // ends at .65, so the ground shines through it.
    _opened->alpha(1 - hollow);
    _closed->alpha(hollowAlpha * hollow);
    _frame->alpha(1 - hollow);
}

void UIView_Placement::TurnOff() {
    constexpr float leaving = 1;
    Play("treasure_found");
    engine::StartTween(object(), {{leaving, [this](float share) { Show(share); }}});
}

/// Over these tiles.
static void Cover(engine::Transform& transform, const Level& level, const std::vector<Point>& tiles) {
    const auto [left, right] = std::ranges::minmax(tiles, {}, &Point::X);
    const auto [top, bottom] = std::ranges::minmax(tiles, {}, &Point::Y);
    const float width = static_cast<float>(level.Width), height = static_cast<float>(level.Height);
    // Rows count from the top but anchors from the bottom, hence the subtraction from 1. In a
    // level of 5 by 5, the tiles (1,0) and (2,0) span .2 to .6 across and .8 to 1 upwards.
    transform.anchors({left.X / width, 1 - (bottom.Y + 1) / height}, {(right.X + 1) / width, 1 - top.Y / height});
    // Without offsets the area is given by the anchors alone and follows the root when that
    // changes size.
    transform.offsets({}, {});
}

template <class TView>
static TView& Lay(const engine::SceneObject& pattern, engine::SceneObject& root, const Level& level,
                  const std::vector<Point>& tiles) {
    engine::SceneObject& object = pattern.Copy(&root);
    Cover(object.transform(), level, tiles);
    // Switched on after it has been placed, so the copy doesn't show up where the template was.
    object.SetActive(true);
    return *object.GetComponent<TView>();
}

void UIView_Grid::Init(const Level& level, std::function<void(const Point&)> onClickTile) {
    for (engine::SceneObject* root : {_tilesRoot.get(), _placementsRoot.get()})
        for (engine::SceneObject* child : root->children()) child->DestroyNow();
    // These point to the views just destroyed and must go with them.
    _tiles.clear();
    _placements.clear();
    _width = level.Width;
    for (const Tile& tile : level.Tiles) {
        auto& view = Lay<UIView_Tile>(*_tile, *_tilesRoot, level, {tile.Coordinates});
        view.object().name(Format("tile_({0},{1})", tile.Coordinates.X, tile.Coordinates.Y));
        // The place is copied into the handler, which outlives this loop.
        view.Init(tile, [onClickTile, place = tile.Coordinates] { onClickTile(place); });
        _tiles.push_back(&view);
    }
    for (const Placement& placement : level.Placements) {
        _placements.push_back(
            &Lay<UIView_Placement>(*_placement, *_placementsRoot, level, placement.OccupiedCoordinates));
        // Comes after laying, because the view measures its own area.
        _placements.back()->Init(placement, level.Theme->UseFrames);
    }
    Uncover(level);
}

void UIView_Grid::Update(const Level& level, const Point& coordinates) {
    GetTile(coordinates).Update(level.Tiles[level.CoordinateToIndex(coordinates)]);
    Uncover(level);
}

/// Nothing glitters between the tiles above a treasure that nobody has come upon.
void UIView_Grid::Uncover(const Level& level) {
    // One open tile is enough to show a treasure here, while it counts as found when all its tiles
    // are open. Index is its position in the level, and the views were added in that order.
    for (const Placement& placement : level.Placements)
        _placements[placement.Index]->object().SetActive(std::ranges::any_of(
            placement.OccupiedCoordinates,
            [&](const Point& coordinates) { return level.Tiles[level.CoordinateToIndex(coordinates)].IsOpened(); }));
}

// Works on the group as a whole and leaves the tiles' own buttons as they are, so opened tiles
// stay closed to taps after unlocking.
void UIView_Grid::SetInteractable(bool value) { _canvasGroup->isInteractable = value; }

}  // namespace game::treasureportal
