/*
 * Turns pointer events on the board's points into requests in the gameplay context: pass attempts,
 * hover, drag state and notices that a point has no pass. A press notes the time, by which a later
 * click is told to be a tap or not; a drag runs from OnBeginDrag through OnDrag and OnDrop to
 * OnEndDrag. Handlers that start or finish a move check IsMyMove first, and the list of available
 * passes decides what may be dragged or dropped. No checker is moved here.
 */
#include "match_views/HandlePointViewInputSystem.h"

#include <charconv>

#include "app/EngineServices.h"
#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Gameplay.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/Turns.h"
#include "match_views/BoardGeometry.h"
#include "util/DateTime.h"
#include "util/Logger.h"

namespace game {

static const Logger logger(typeid(HandlePointViewInputSystem));

/// A finger that stays longer doesn't tap.
static constexpr TimeSpan LongestTap = TimeSpan{250};

// The whole id must be a number: "12" gives 12, "12a" gives nothing and is logged. An empty id
// needs its own test, since parsing it also stops at the end.
static std::optional<int> PointOf(const std::string& viewId) {
    int point = 0;
    const char* end = viewId.data() + viewId.size();
    if (std::from_chars(viewId.data(), end, point).ptr == end && !viewId.empty()) return point;
    logger.Error("Can't parse point index, viewID : {0}", viewId);
    return {};
}

HandlePointViewInputSystem::HandlePointViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::PointViewName), _contexts(contexts), _gameplay(contexts.gameplay()) {
    // Wraps a handler so that it gets a parsed point, and isn't called for a bad id or during auto
    // play.
    const auto on = [this](InputEventType event, void (HandlePointViewInputSystem::*handle)(int)) {
        On(event, ViewsLookup::PointView::Point, [this, handle](const InputEventComponent& input) {
            if (const auto point = PointOf(input.ViewId); point && !_gameplay.isAutoPlaying()) (this->*handle)(*point);
        });
    };
    // Hover doesn't ask whose move it is, so points react in the opponent's turn too.
    const auto hover = [this](InputEventType event, bool isHover) {
        On(event, ViewsLookup::PointView::Point, [this, isHover](const InputEventComponent& input) {
            if (const auto point = PointOf(input.ViewId); point && !_gameplay.isAutoPlaying())
                _gameplay.ReplacePointHover(*point, isHover);
        });
    };
    hover(InputEventType::PointerEnter, true);
    hover(InputEventType::PointerExit, false);
    on(InputEventType::InitializePotentialDrag, &HandlePointViewInputSystem::OnPress);
    on(InputEventType::PointerClick, &HandlePointViewInputSystem::OnClick);
    on(InputEventType::BeginDrag, &HandlePointViewInputSystem::OnBeginDrag);
    on(InputEventType::Drag, &HandlePointViewInputSystem::OnDrag);
    on(InputEventType::Drop, &HandlePointViewInputSystem::OnDrop);
    on(InputEventType::EndDrag, &HandlePointViewInputSystem::OnEndDrag);
}

// Also makes sure that an action entity exists, which PassesOf relies on.
bool HandlePointViewInputSystem::IsMyMove() const {
    return _gameplay.isDiceDropped() && IsMoveBy(_gameplay, GameplayPlayerType::Player) &&
           GetLastActionEntity(_gameplay);
}

// Call only after IsMyMove has returned true, as the entity is used without a test for null.
static const std::vector<Pass>& PassesOf(GameplayContext& gameplay) {
    return GetLastActionEntity(gameplay)->action().AvailablePasses;
}

static bool IsAnyFrom(const std::vector<Pass>& passes, int point) {
    return std::ranges::any_of(passes, [point](const Pass& pass) { return pass.From == point; });
}

void HandlePointViewInputSystem::OnPress(int point) {
    if (!IsMyMove()) return;
    const std::vector<Pass>& passes = PassesOf(_gameplay);
    if (IsAnyFrom(passes, point)) {
        // OnClick measures the tap from this moment.
        _gameplay.ReplacePotentialDragTime(UtcNow());
        GameplayEntity* entity = FindPoint(_gameplay, point);
        if (entity && entity->point().OwnerType == GameplayPlayerType::Player) entity->isPointPotentialDrag(true);
        return;
    }
    // With no pass from the bar either, the pressed point itself is reported. Otherwise the bar is
    // reported, unless the point is one where some pass ends.
    if (!IsAnyFrom(passes, Board::AllyBarIndex)) return NoAvailablePasses(point);
    // First the checkers on the bar must come in.
    if (std::ranges::none_of(passes, [point](const Pass& pass) { return pass.To == point; }))
        NoAvailablePasses(Board::AllyBarIndex);
}

// Posts a notice on an entity of its own, marked for destruction at once so that it doesn't pile
// up. Trays give no notice.
void HandlePointViewInputSystem::NoAvailablePasses(int point) {
    if (BoardGeometry::IsTray(point)) return;
    GameplayEntity& entity = _gameplay.CreateEntity();
    entity.AddNoAvailablePassesForPoint(point, std::to_string(point));
    entity.isReadyToDestroy(true);
}

void HandlePointViewInputSystem::OnClick(int point) {
    if (!IsMyMove()) return;
    // A tap names a source and leaves the target open, a slower click does the reverse. For point
    // 8 that is (8, DefaultValue) or (DefaultValue, 8).
    const bool isTap = _gameplay.hasPotentialDragTime() && UtcNow() - _gameplay.potentialDragTime().Value < LongestTap;
    if (isTap)
        _gameplay.ReplacePassAttempt(point, PointComponent::DefaultValue);
    else
        _gameplay.ReplacePassAttempt(PointComponent::DefaultValue, point);
    if (GameplayEntity* entity = FindPoint(_gameplay, point)) entity->isPointPotentialDrag(false);
}

void HandlePointViewInputSystem::OnBeginDrag(int point) {
    if (!IsMyMove() || !IsAnyFrom(PassesOf(_gameplay), point)) return;
    GameplayEntity& entity = *FindPoint(_gameplay, point);
    entity.isPointPotentialDrag(false);
    // A point can change under the finger, so count and owner are checked again before the drag
    // opens.
    if (entity.point().ChipsCount == 0 || entity.point().OwnerType != GameplayPlayerType::Player) return;
    // These three marks belong together; OnEndDrag takes all of them back.
    entity.isPointActiveDrag(true);
    _gameplay.ReplacePointDrag(point, _contexts.dI().input()->mousePosition(), GameplayPlayerType::Player);
    _gameplay.isPointDragInProgress(true);
}

void HandlePointViewInputSystem::OnDrag(int) {
    if (!_gameplay.hasPointDrag()) return;
    // A copy, because the call below replaces the component these values come from. The drag keeps
    // its starting point, whichever point sends the event.
    const PointDragComponent drag = _gameplay.pointDrag();
    _gameplay.ReplacePointDrag(drag.PointId, _contexts.dI().input()->mousePosition(), drag.DragInitiator);
}

void HandlePointViewInputSystem::OnDrop(int point) {
    if (!_gameplay.hasPointDrag() || !IsMyMove()) return;
    const int from = _gameplay.pointDrag().PointId;
    const std::vector<Pass>& passes = PassesOf(_gameplay);
    // Only an exact pass from source to target is asked for. A drop elsewhere makes no attempt,
    // and clearing the drag is left to OnEndDrag.
    if (std::ranges::any_of(passes, [&](const Pass& pass) { return pass.From == from && pass.To == point; }))
        _gameplay.ReplacePassAttempt(from, point);
}

// Doesn't ask IsMyMove, so a drag is still cleaned up when the turn has ended meanwhile.
void HandlePointViewInputSystem::OnEndDrag(int) {
    if (!_gameplay.hasPointDrag()) return;
    // The source is looked up before RemovePointDrag, which takes its index away.
    if (GameplayEntity* entity = FindPoint(_gameplay, _gameplay.pointDrag().PointId)) entity->isPointActiveDrag(false);
    _gameplay.RemovePointDrag();
    _gameplay.isPointDragInProgress(false);
}

}  // namespace game
