/*
 * Moves a content transform within the view's rectangle. Drag and wheel events move it directly;
 * the late frame then gathers speed while a drag lasts, or else springs the content back from
 * beyond its ends or lets it coast. Excess is the one measure of how far it is out of place, and
 * both the wheel and the spring move by it. Move drops the ways that aren't allowed, so callers
 * needn't check them. Listeners are told at the end of the late frame, once for all the moves
 * since the last time.
 */
#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"

namespace engine {

const ComponentClass ScrollView::type = Describe<ScrollView>("ScrollView", {{"content", &ScrollView::_content},
                                                                            {"part", &ScrollView::_part},
                                                                            {"align", &ScrollView::_align},
                                                                            {"horizontal", &ScrollView::isHorizontal},
                                                                            {"vertical", &ScrollView::isVertical},
                                                                            {"inertia", &ScrollView::hasInertia},
                                                                            {"wheel-step", &ScrollView::_wheelStep}});

/// What is left of the speed after a second.
constexpr float Friction = .1f;
/// Seconds in which the content springs back most of the way.
constexpr float SpringTime = .1f;

// In the space of the content's parent, which has to be the view's own for the comparisons with
// its rectangle to hold. Rotation isn't taken into account.
Rectangle ScrollView::ContentArea() const {
    const Rectangle own = _content->rectangle();
    const Vector3 place = _content->localPosition(), scale = _content->localScale();
    return {place.x + own.x * scale.x, place.y + own.y * scale.y, own.width * scale.x, own.height * scale.y};
}

Vector2 ScrollView::Excess(Vector2 way) const {
    const Rectangle view = transform().rectangle();
    Rectangle area = ContentArea();
    area.x += way.x;
    area.y += way.y;
    // With a view of 500 and parts of 100 the area grows by 200 at both ends, just enough for the
    // first or last part to stand in the middle.
    if (_part != Vector2()) {
        const Vector2 room = (view.size() - _part) * .5f;
        area = {area.x - room.x, area.y - room.y, area.width + 2 * room.x, area.height + 2 * room.y};
    }
    // In a view from 0 to 500, content from -350 to 450 has to move 50 to fill the end. Content of
    // 300 leaves a room of 200, which align shares out: 0 puts it at the start, 1 at the end.
    const auto excess = [](float viewStart, float viewEnd, float start, float end, float align) {
        const float room = viewEnd - viewStart - (end - start);
        if (room >= 0) return viewStart + room * align - start;
        return start > viewStart ? viewStart - start : end < viewEnd ? viewEnd - end : 0;
    };
    return {isHorizontal ? excess(view.x, view.right(), area.x, area.right(), _align.x) : 0,
            isVertical ? excess(view.y, view.top(), area.y, area.top(), _align.y) : 0};
}

void ScrollView::Move(Vector2 way) {
    _content->anchoredPosition(_content->anchoredPosition() +
                               Vector2(isHorizontal ? way.x : 0, isVertical ? way.y : 0));
}

Vector2 ScrollView::visibleShare() const {
    if (!_content) return {1, 1};
    const Vector2 view = transform().rectangle().size(), area = ContentArea().size();
    return {area.x > view.x ? view.x / area.x : 1, area.y > view.y ? view.y / area.y : 1};
}

// Not clamped: with 300 hidden, content pulled 30 beyond its start gives -.1. A way in which
// nothing is hidden gives 0.
Vector2 ScrollView::normalizedPosition() const {
    if (!_content) return {};
    const Rectangle view = transform().rectangle(), area = ContentArea();
    const auto share = [](float hidden, float before) { return hidden > 0 ? before / hidden : 0; };
    return {share(area.width - view.width, view.x - area.x), share(area.height - view.height, view.y - area.y)};
}

void ScrollView::normalizedPosition(Vector2 position) {
    if (!_content) return;
    const Rectangle view = transform().rectangle(), area = ContentArea();
    // The inverse of the getter. Hidden is held at 0 or more, so smaller content goes to the
    // view's start instead of the wrong way.
    const auto to = [](float viewStart, float start, float hidden, float share) {
        return viewStart - std::max(0.f, hidden) * share - start;
    };
    Move({to(view.x, area.x, area.width - view.width, position.x),
          to(view.y, area.y, area.height - view.height, position.y)});
    velocity = {};
}

bool ScrollView::Receives(EventKind kind) const {
    return kind == EventKind::InitializePotentialDrag || kind == EventKind::BeginDrag || kind == EventKind::Drag ||
           kind == EventKind::EndDrag || kind == EventKind::Scroll;
}

void ScrollView::OnEvent(EventKind kind, const EventData& data) {
    const auto* pointer = dynamic_cast<const PointerInputData*>(data.get());
    if (!_content || !pointer) return;
    // Comes before a drag has begun, so a touch alone stops content that coasts.
    if (kind == EventKind::InitializePotentialDrag) velocity = {};
    if (kind == EventKind::BeginDrag) _isDragged = true;
    if (kind == EventKind::EndDrag) _isDragged = false;
    if (kind == EventKind::Scroll) {
        const float way = pointer->scroll.y * _wheelStep;
        // A view that isn't vertical turns the same wheel movement into a sideways one. The move
        // after it takes back what went beyond an end at once, without a spring.
        Move(isVertical ? Vector2(0, -way) : Vector2(way, 0));
        Move(Excess());
        velocity = {};
    }
    if (kind == EventKind::Drag && _isDragged) {
        // From window pixels to local units: at screen scale 2 and world scale 1, 10 pixels are 5
        // units. The x scale serves both ways, so the view has to be scaled evenly.
        const Vector2 way = pointer->delta * (1 / (Screen::current().scale() * transform().worldScale().x));
        // Beyond the end it follows ever more slowly.
        const Vector2 excess = Excess(), view = transform().size();
        // Excess points back inside, so opposite signs mean a pull further out. At 100 beyond in a
        // view of 500 the content follows by .35, and from 275 on it stands still.
        const auto held = [](float way, float excess, float view) {
            return way * excess < 0 ? way * std::max(0.f, .55f - std::abs(excess) / view) : way;
        };
        Move({held(way.x, excess.x, view.x), held(way.y, excess.y, view.y)});
        // The full way counts for the speed, not the one that was held back.
        _dragged = _dragged + way;
    }
}

void ScrollView::OnLateFrame() {
    if (!_content) return;
    const float time = Stage::current().clock().unscaledDeltaTime();
    // The speed is a way divided by this time, so a frame without any is left out.
    if (time <= 0) return;
    if (_isDragged) {
        // At 60 frames a second a quarter of the new speed is mixed in. A finger that rests before
        // it lets go thus brings the speed down.
        velocity = Lerp(velocity, _dragged * (1 / time), std::min(1.f, time * 15));
        _dragged = {};
    } else {
        // Content that has become smaller is in its place at once.
        const Vector2 size = ContentArea().size();
        // The stored size starts at zero, so content is also put in place the first time.
        if (std::exchange(_contentSize, size) != size) Move(Excess());
        const Vector2 excess = Excess();
        // The spring goes before the speed and ends it. At 60 frames a second it takes about 15%
        // of the excess, and the last half unit in one go, as it would never quite arrive.
        // Coasting ends at a speed of 5.
        const auto step = [&](float& speed, float excess) {
            if (excess != 0) {
                speed = 0;
                return std::abs(excess) < .5f ? excess : excess * (1 - std::exp(-time / SpringTime));
            }
            speed = hasInertia && std::abs(speed) > 5 ? speed * std::pow(Friction, time) : 0;
            return speed * time;
        };
        const Vector2 way{step(velocity.x, excess.x), step(velocity.y, excess.y)};
        if (way != Vector2()) Move(way);
    }
    const Vector2 now = normalizedPosition();
    if (now == _told) return;
    _told = now;
    changed.Next(now);
}

// The end of the drag may not arrive while this is off.
void ScrollView::OnDisabled() {
    _isDragged = false;
    velocity = _dragged = {};
}

void ScrollView::SurroundChildren(Surroundings& surroundings) const {
    surroundings.Narrow(transform().worldRectangle());
}

bool ScrollView::Covers(Vector2 point) const { return transform().worldRectangle().Contains(point); }

}  // namespace engine
