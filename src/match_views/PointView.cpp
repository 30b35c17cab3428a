#include "match_views/PointView.h"

#include <charconv>

#include "contexts/Gameplay.h"
#include "engine/scene/Fields.h"
#include "match/GameplayUtils.h"
#include "match/Turns.h"
#include "match_views/BoardGeometry.h"

namespace game {

const engine::ComponentClass PointView::type = engine::Describe<PointView>(
    "PointView", {{"lit", &PointView::_highLightSign}, {"moved", &PointView::_movedSign}}, {}, &ReactiveViewBase::type);

void PointView::ViewAwake() {
    std::from_chars(ViewId.data(), ViewId.data() + ViewId.size(), _pointId);
    const engine::Rectangle area = BoardGeometry::AreaOf(_pointId);
    transform().anchoredPosition(area.center());
    transform().size(area.size());
}

void PointView::ViewEnable() {
    const auto update = [this](const auto&) { UpdateMarks(); };
    for (const auto& watched : {GameplayMatcher::PointHighlighted(), GameplayMatcher::PointGlowed(),
                                GameplayMatcher::PointHover(), GameplayMatcher::Pass()})
        SubscribeEntitiesWithComponents(watched, update, ObserveFlags::DisposeOnDisable);
}

bool PointView::IsSource(const GameplayEntity& point) const {
    GameplayContext& gameplay = C().gameplay();
    if (point.isPointGlowed()) return false;
    if (!gameplay.hasPointHover() || !gameplay.pointHover().IsHover) return true;
    const GameplayEntity* hovered = FindPoint(gameplay, gameplay.pointHover().Index);
    return !hovered || !hovered->isPointHighlighted() || hovered == &point;
}

/// Whether a checker has left it in the latest turn.
bool PointView::HasMoved() const {
    int latest = 0;
    bool hasMoved = false;
    for (const GameplayEntity& step : C().gameplay().GetGroup(GameplayMatcher::Pass()).entities()) {
        const int turn = step.action().MoveOrder;
        if (turn < latest) continue;
        hasMoved = step.pass().From == _pointId || (hasMoved && turn == latest);
        latest = turn;
    }
    return hasMoved;
}

void PointView::UpdateMarks() {
    GameplayContext& gameplay = C().gameplay();
    const GameplayEntity* point = FindPoint(gameplay, _pointId);
    _highLightSign->SetActive(point && point->isPointHighlighted() && !IsSource(*point));
    _movedSign->SetActive(!BoardGeometry::IsBar(_pointId) && HasMoved());
}

}  // namespace game
