#pragma once

#include <functional>
#include <vector>

#include "engine/rx/Subscription.h"
#include "engine/scene/SceneObject.h"
#include "events/treasure_portal/module/Models.h"

namespace engine {
class Button;
class CanvasGroup;
class Image;
class Particles;
}  // namespace engine

namespace game::treasureportal {

/// A square of the meadow.
class UIView_Tile final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Init(const Tile& tile, std::function<void()> onInteract);
    /// What a tap has made of it: a stone less lies in it, or it sinks away.
    void Update(const Tile& tile);
    engine::Button& Button() const { return *_button; }

private:
    void Show(const Tile& tile);

    engine::Ref<engine::Image> _image;
    engine::Ref<engine::Button> _button;
    engine::Ref<engine::Particles> _crumbs;
    std::vector<engine::SpritePtr> _interactableState;
    engine::SpritePtr _lockedState;
    /// Each takes a hit of its own before the turf can be lifted.
    std::vector<engine::Ref<engine::SceneObject>> _stones;
    engine::Subscription _click;
};

/// A treasure in the earth.
class UIView_Placement final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Init(const Placement& placement, bool hasFrame);
    /// It is found: it leaves its hollow.
    void TurnOff();

private:
    void Show(float hollow);

    engine::Ref<engine::Image> _opened, _closed, _frame;
};

/// The ground that is dug, with the treasures under its tiles.
class UIView_Grid final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// In place of the level before.
    void Init(const Level& level, std::function<void(const Point&)> onClickTile);
    /// After somebody has dug there.
    void Update(const Level& level, const Point& coordinates);
    /// Whether it can be dug.
    void SetInteractable(bool value);

    UIView_Tile& GetTile(const Point& coordinates) const { return *_tiles[coordinates.Y * _width + coordinates.X]; }
    /// In the level's order.
    const std::vector<UIView_Placement*>& Placements() const { return _placements; }

private:
    void Uncover(const Level& level);

    engine::Ref<engine::SceneObject> _tile, _placement, _tilesRoot, _placementsRoot;
    engine::Ref<engine::CanvasGroup> _canvasGroup;
    std::vector<UIView_Tile*> _tiles;
    std::vector<UIView_Placement*> _placements;
    int _width = 0;
};

}  // namespace game::treasureportal
