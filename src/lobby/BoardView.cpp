#include "lobby/BoardView.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"

namespace game {

using engine::Vector2;

const engine::ComponentClass BoardView::type =
    engine::Describe<BoardView>("BoardView", {{"board", &BoardView::_boardImage}});

namespace {

/// The board as it is in a match is 1304 x 1032, with its middle at (0, 0); this one is that large.
constexpr float Scale = .35f;
constexpr float Checker = 82, PointWidth = 88, Edge = 486 - Checker / 2, Room = 416;
constexpr float FirstColumn = -578, RightHalf = 84, Tray = 570, Bar = -52;

/// Points 0 to 11 run along the top from the right, 12 to 23 along the bottom from the left.
Vector2 PlaceOf(int point) {
    const int column = point < 12 ? 11 - point : point - 12;
    const float x = FirstColumn + PointWidth * static_cast<float>(column) + (column < 6 ? 0 : RightHalf);
    return {x, point < 12 ? Edge : -Edge};
}

}  // namespace

void BoardView::SetSpriteResources(Sprites sprites) {
    _sprites = std::move(sprites);
    _boardImage->sprite(_sprites.board);
}

void BoardView::Show(const Position& position) {
    _used = 0;
    for (int i = 0; i < static_cast<int>(position.points.size()); ++i) {
        const int count = position.points[i];
        Place(std::abs(count), count > 0 ? _sprites.white : _sprites.black, PlaceOf(i), i < 12 ? -1 : 1);
    }
    Place(position.whiteOut, _sprites.whiteOut, {Tray, -Edge}, .3f);
    Place(position.blackOut, _sprites.blackOut, {Tray, Edge}, -.3f);
    Place(position.whiteBar, _sprites.white, {Bar, Checker}, 1);
    Place(position.blackBar, _sprites.black, {Bar, -Checker}, -1);
    for (std::size_t i = _used; i < _checkers.size(); ++i) _checkers[i]->object().SetActive(false);
}

void BoardView::Place(int count, const engine::SpritePtr& sprite, Vector2 first, float direction) {
    const float step = count > 1 ? std::min(Checker, (Room - Checker) / static_cast<float>(count - 1)) : 0;
    for (int i = 0; i < count; ++i) {
        if (_used == _checkers.size()) {
            auto& object = engine::SceneObject::Create("Checker", &this->object());
            _checkers.emplace_back(&object.AddComponent<engine::Image>());
        }
        engine::Image& checker = *_checkers[_used++];
        checker.object().SetActive(true);
        checker.sprite(sprite);
        checker.receivesHits = false;
        checker.SetNativeSize();
        const float scale = Scale * (sprite ? Checker / std::max(1.f, sprite->size().x) : 1);
        checker.transform().localScale({scale, scale, 1});
        checker.transform().anchoredPosition(Vector2(first.x, first.y + direction * step * static_cast<float>(i)) *
                                             Scale);
    }
}

}  // namespace game
