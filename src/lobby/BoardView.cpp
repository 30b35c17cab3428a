/*
 * Draws a position with a pool of checker images that only grows. Show starts again at the first
 * image, Place takes the next ones in turn for each point, for the checkers borne off and for the
 * bar, and what is left over is hidden. Sprites are read while placing, so new ones reach the
 * checkers only with the next Show.
 */
#include "lobby/BoardView.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "match/Board.h"
#include "match_views/BoardGeometry.h"

namespace game {

const engine::ComponentClass BoardView::type =
    engine::Describe<BoardView>("BoardView", {{"board", &BoardView::_boardImage}});

/// Of a board as it is in a match.
static constexpr float Scale = .35f;

void BoardView::SetSpriteResources(Sprites sprites) {
    _sprites = std::move(sprites);
    _boardImage->sprite(_sprites.board);
}

void BoardView::Show(const Position& position) {
    _used = 0;
    for (int i = 0; i < static_cast<int>(position.points.size()); ++i) {
        // For points {2, -5}, two white checkers go to point 0 and five black ones to point 1. A
        // zero places nothing.
        const int count = position.points[i];
        Place(i, std::abs(count), count > 0 ? _sprites.white : _sprites.black);
    }
    Place(Board::AllyOutIndex, position.whiteOut, _sprites.whiteOut);
    Place(Board::EnemyOutIndex, position.blackOut, _sprites.blackOut);
    Place(Board::AllyBarIndex, position.whiteBar, _sprites.white);
    Place(Board::EnemyBarIndex, position.blackBar, _sprites.black);
    // If the last position used 30 images and this one 28, the last two would otherwise stay
    // visible.
    for (std::size_t i = _used; i < _checkers.size(); ++i) _checkers[i]->object().SetActive(false);
}

void BoardView::Place(int point, int count, const engine::SpritePtr& sprite) {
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
        // A sprite twice as wide as CheckerSize gets .35 * .5 = .175. The lower bound of 1 keeps a
        // sprite without width from dividing by zero.
        const float scale = Scale * (sprite ? BoardGeometry::CheckerSize / std::max(1.f, sprite->size().x) : 1);
        checker.transform().localScale({scale, scale, 1});
        checker.transform().anchoredPosition(BoardGeometry::PlaceOf(point, i, count) * Scale);
    }
}

}  // namespace game
