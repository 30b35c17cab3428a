/*
 * Turns touches on the board's points into requests on the gameplay context, and lights the signs
 * that show what can be done there. A touch comes in through the ViewInput at the end, which reads
 * the point number from the view id and hands it to a handler. The handlers share their state
 * through the context: a press leaves a time and a potential-drag mark, a click becomes a
 * PassAttempt, and a drag lives in PointDrag until it ends. A drop reads PointDrag, so it must
 * come before the end of the drag removes it. PointView only reads this state and works out its
 * signs again when it changes.
 */
#include <charconv>

#include "app/DataGroup.h"
#include "app/EngineServices.h"
#include "contexts/DI.h"
#include "contexts/Gameplay.h"
#include "engine/scene/Fields.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/Turns.h"
#include "match_views/BoardGeometry.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/Light.h"
#include "util/DateTime.h"
#include "util/Logger.h"
#include "views/PointView.h"

namespace game {
namespace {

// The whole id must be a number: "12" gives 12, while "12a" stops short of the end and gives
// nothing, as does an empty id.
std::optional<int> PointOf(const std::string& viewId) {
    int point = 0;
    const char* end = viewId.data() + viewId.size();
    if (viewId.empty() || std::from_chars(viewId.data(), end, point).ptr != end) return {};
    return point;
}

/// A finger that stays longer doesn't tap.
constexpr TimeSpan LongestTap = TimeSpan{250};

// The last test is for null: after a true answer PassesOf may dereference the last action, so the
// handlers ask this first.
bool IsMyMove(GameplayContext& gameplay) {
    return gameplay.isDiceDropped() && !gameplay.isAutoPlaying() && IsMoveBy(gameplay, GameplayPlayerType::Player) &&
           GetLastActionEntity(gameplay);
}

// Needs a last action to exist, which IsMyMove checks. It hands out a reference, so use it within
// the handler and don't store it.
const std::vector<Pass>& PassesOf(GameplayContext& gameplay) {
    return GetLastActionEntity(gameplay)->action().AvailablePasses;
}

bool IsAnyFrom(const std::vector<Pass>& passes, int point) {
    return std::ranges::any_of(passes, [point](const Pass& pass) { return pass.From == point; });
}

// The entity is marked for destruction as soon as it is made: it is a short message, not state
// that stays. A touch on a tray reports nothing.
void NoAvailablePasses(GameplayContext& gameplay, int point) {
    if (BoardGeometry::IsTray(point)) return;
    GameplayEntity& entity = gameplay.CreateEntity();
    entity.AddNoAvailablePassesForPoint(point, std::to_string(point));
    entity.isReadyToDestroy(true);
}

// A point that a pass can leave gets ready for a drag; otherwise the press is answered with what
// is in the way. With passes from 8 only, a press on 6 reports 6. With a single pass from the bar
// to 5, a press on 8 reports the bar, and a press on 5 reports nothing because a checker can come
// in there.
void OnPress(Contexts& contexts, int point) {
    GameplayContext& gameplay = contexts.gameplay();
    if (!IsMyMove(gameplay)) return;
    const std::vector<Pass>& passes = PassesOf(gameplay);
    if (IsAnyFrom(passes, point)) {
        // OnClick measures the tap from this time. A press on a point that no pass leaves doesn't
        // renew it.
        gameplay.ReplacePotentialDragTime(UtcNow());
        GameplayEntity* entity = FindPoint(gameplay, point);
        if (entity && entity->point().OwnerType == GameplayPlayerType::Player) entity->isPointPotentialDrag(true);
        return;
    }
    if (!IsAnyFrom(passes, Board::AllyBarIndex)) return NoAvailablePasses(gameplay, point);
    // First the checkers on the bar must come in.
    if (std::ranges::none_of(passes, [point](const Pass& pass) { return pass.To == point; }))
        NoAvailablePasses(gameplay, Board::AllyBarIndex);
}

// A tap names the point as the source and leaves the target open; any other click names it as the
// target and leaves the source open. For point 8 the attempt is 8 and DefaultValue after a tap,
// and DefaultValue and 8 otherwise. A press that lasts exactly LongestTap is no longer a tap.
void OnClick(Contexts& contexts, int point) {
    GameplayContext& gameplay = contexts.gameplay();
    if (!IsMyMove(gameplay)) return;
    const bool isTap = gameplay.hasPotentialDragTime() && UtcNow() - gameplay.potentialDragTime().Value < LongestTap;
    if (isTap)
        gameplay.ReplacePassAttempt(point, PointComponent::DefaultValue);
    else
        gameplay.ReplacePassAttempt(PointComponent::DefaultValue, point);
    if (GameplayEntity* entity = FindPoint(gameplay, point)) entity->isPointPotentialDrag(false);
}

void OnBeginDrag(Contexts& contexts, int point) {
    GameplayContext& gameplay = contexts.gameplay();
    if (!IsMyMove(gameplay) || !IsAnyFrom(PassesOf(gameplay), point)) return;
    GameplayEntity& entity = *FindPoint(gameplay, point);
    // Cleared before the next check, so the potential mark goes away even when no drag starts.
    entity.isPointPotentialDrag(false);
    if (entity.point().ChipsCount == 0 || entity.point().OwnerType != GameplayPlayerType::Player) return;
    entity.isPointActiveDrag(true);
    // Keeps the source for the whole gesture: OnDrag, OnDrop and OnEndDrag take it from here and
    // not from the id of their own event.
    gameplay.ReplacePointDrag(point, contexts.dI().input()->mousePosition(), GameplayPlayerType::Player);
    gameplay.isPointDragInProgress(true);
}

void OnDrag(Contexts& contexts, int) {
    GameplayContext& gameplay = contexts.gameplay();
    if (!gameplay.hasPointDrag()) return;
    // Copied first, because the replacement writes over the component these values come from. Only
    // the position changes.
    const PointDragComponent drag = gameplay.pointDrag();
    gameplay.ReplacePointDrag(drag.PointId, contexts.dI().input()->mousePosition(), drag.DragInitiator);
}

// Here the point is where the checker was let go. With a pass from 13 to 8, a drag from 13 that is
// dropped on 8 becomes an attempt; dropped on a point without such a pass, it asks for nothing.
void OnDrop(Contexts& contexts, int point) {
    GameplayContext& gameplay = contexts.gameplay();
    if (!gameplay.hasPointDrag() || !IsMyMove(gameplay)) return;
    const int from = gameplay.pointDrag().PointId;
    const std::vector<Pass>& passes = PassesOf(gameplay);
    if (std::ranges::any_of(passes, [&](const Pass& pass) { return pass.From == from && pass.To == point; }))
        gameplay.ReplacePassAttempt(from, point);
}

// Doesn't ask IsMyMove, so a drag is cleared up even if the turn has ended under the finger. The
// source is looked up before RemovePointDrag takes its id away.
void OnEndDrag(Contexts& contexts, int) {
    GameplayContext& gameplay = contexts.gameplay();
    if (!gameplay.hasPointDrag()) return;
    if (GameplayEntity* entity = FindPoint(gameplay, gameplay.pointDrag().PointId)) entity->isPointActiveDrag(false);
    gameplay.RemovePointDrag();
    gameplay.isPointDragInProgress(false);
}

/// One of the 28 places of the board, by its view id: where the player taps, and the brass pip that says what is
/// possible there. It takes its place by itself.
class PointView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    int PointId() const { return _pointId; }

    // The groups also report removals, so a sign can go out again. A change at another point
    // matters too, since the signs depend on the hovered point and on the passes of all points.
    DataGroup<GameplayEntity, PointHighlightedComponent> Highlighted{*this, &PointView::UpdateMarks, AddedOrRemoved};
    DataGroup<GameplayEntity, PointGlowedComponent> Glowed{*this, &PointView::UpdateMarks, AddedOrRemoved};
    DataGroup<GameplayEntity, PointHoverComponent> Hover{*this, &PointView::UpdateMarks, AddedOrRemoved};
    DataGroup<GameplayEntity, PassComponent> Passes{*this, &PointView::UpdateMarks, AddedOrRemoved};

private:
    // The view id has to be a number: value() throws when PointOf finds none. The area and both
    // signs depend on the point set here.
    void ViewAwake() override {
        _pointId = PointOf(ViewId).value();
        const engine::Rectangle area = BoardGeometry::AreaOf(_pointId);
        transform().anchoredPosition(area.center());
        transform().size(area.size());
    }

    void UpdateMarks() {
        const GameplayEntity* point = FindPoint(C().gameplay(), _pointId);
        _highLightSign->Shine(point && point->isPointHighlighted() && !IsSource(*point));
        _movedSign->Shine(!BoardGeometry::IsBar(_pointId) && HasMoved());
    }

    /// Whether it is lit because a checker may leave it, not because one may come.
    bool IsSource(const GameplayEntity& point) const {
        // A glowing point is never taken for a source. Without a hover, a highlight means that a
        // checker may leave. If 8 is hovered and both 8 and 5 are highlighted, 8 is the source and
        // 5 a target, so only 5 shows its sign.
        if (point.isPointGlowed()) return false;
        if (!Hover || !Hover->IsHover) return true;
        const GameplayEntity* hovered = FindPoint(C().gameplay(), Hover->Index);
        return !hovered || !hovered->isPointHighlighted() || hovered == &point;
    }

    /// Whether a checker has left it in the latest turn.
    bool HasMoved() const {
        int latest = 0;
        bool hasMoved = false;
        for (const GameplayEntity& step : C().gameplay().GetGroup(GameplayMatcher::Pass()).entities()) {
            const int turn = step.action().MoveOrder;
            // Works for passes in any order: an older turn is skipped, a newer one discards what
            // was found before. With a pass from 8 in turn 3 and passes from 6 and 13 in turn 4,
            // the answer is true for 6 and 13 and false for 8.
            if (turn < latest) continue;
            hasMoved = step.pass().From == _pointId || (hasMoved && turn == latest);
            latest = turn;
        }
        return hasMoved;
    }

    int _pointId = 0;
    engine::Ref<Light> _highLightSign, _movedSign;
};

const engine::ComponentClass PointView::type = engine::Describe<PointView>(
    "PointView", {{"lit", &PointView::_highLightSign}, {"moved", &PointView::_movedSign}}, {}, &ReactiveViewBase::type);

/// The player's hand on the board: a tap moves a checker by itself, a drag takes it where it is dropped. What is
/// possible is known to the logic; this only asks.
const ViewInput input(ViewsLookup::PointViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    const auto handle = [&](InputEventType event, void (*action)(Contexts&, int)) {
        // The action is captured by value because the handler runs after this setup has returned;
        // the contexts are held by reference and must outlive it.
        on.On(event, ViewsLookup::PointView::Point, [&contexts, action](const InputEventComponent& touch) {
            const std::optional<int> point = PointOf(touch.ViewId);
            if (!point) return Log().Error("Can't parse point index, viewID : {0}", touch.ViewId);
            action(contexts, *point);
        });
    };
    handle(InputEventType::PointerEnter,
           [](Contexts& contexts, int point) { contexts.gameplay().ReplacePointHover(point, true); });
    handle(InputEventType::PointerExit,
           [](Contexts& contexts, int point) { contexts.gameplay().ReplacePointHover(point, false); });
    handle(InputEventType::InitializePotentialDrag, OnPress);
    handle(InputEventType::PointerClick, OnClick);
    handle(InputEventType::BeginDrag, OnBeginDrag);
    handle(InputEventType::Drag, OnDrag);
    handle(InputEventType::Drop, OnDrop);
    handle(InputEventType::EndDrag, OnEndDrag);
});

}  // namespace
}  // namespace game
