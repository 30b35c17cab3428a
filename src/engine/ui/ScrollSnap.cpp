/*
 * Steers the content of the scroll view on the same object so that it comes to rest at a child.
 * The end of a drag, the wheel and the buttons pick an index and hand it to GlideTo; OnFrame then
 * moves the row there with a spring, while PlaceAt puts it there at once. Both go through Choose,
 * which keeps the index, the buttons and the listeners in step. Indices count the laid-out
 * children, and targets are worked out anew from the present layout.
 */
#include "engine/ui/ScrollSnap.h"

#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"

namespace engine {

const ComponentClass ScrollSnap::type =
    Describe<ScrollSnap>("ScrollSnap",
                         {{"mark", &ScrollSnap::_mark},
                          {"look-ahead", &ScrollSnap::_lookAhead},
                          {"wheel-delay", &ScrollSnap::_wheelDelay},
                          {"left", &ScrollSnap::_left, Optional},
                          {"right", &ScrollSnap::_right, Optional}},
                         {{"Left", &ScrollSnap::Left}, {"Right", &ScrollSnap::Right}});

/// At which the row comes to rest within a third of a second.
constexpr float Stiffness = 15;

// Needs a ScrollView on this object. Its inertia is switched off because the row would otherwise
// be moved by two at once after a drag.
void ScrollSnap::OnCreated() {
    _scroll = object().GetComponent<ScrollView>();
    _scroll->hasInertia = false;
}

void ScrollSnap::OnDisabled() {
    _wheelEnd.End();
    _isHeld = false;
}

// In a view 400 wide, with mark .5, a child 100 wide belongs at 150; if it stands at 450, the way
// is -300. Excess then pulls the result back to where the row still fills the view. The way is
// divided by the world scale, since anchored positions are in local units.
float ScrollSnap::PointOf(int index) const {
    const Rectangle view = transform().worldRectangle(),
                    child = LaidOutChildren(_scroll->content()->object())[index]->transform().worldRectangle();
    const float way = (view.x - child.x + (view.width - child.width) * _mark) / transform().worldScale().x;
    return _scroll->content()->anchoredPosition().x + way + _scroll->Excess({way, 0}).x;
}

// Of two equally close children the first wins; -1 if there is none but gaps.
int ScrollSnap::ClosestTo(float point) const {
    int closest = -1;
    float distance = 0;
    const auto count = static_cast<int>(LaidOutChildren(_scroll->content()->object()).size());
    for (int i = 0; i < count; ++i) {
        if (isGap(i)) continue;
        const float other = std::abs(PointOf(i) - point);
        if (closest >= 0 && other >= distance) continue;
        closest = i;
        distance = other;
    }
    return closest;
}

// Near the row's ends several children can share one resting point, because PointOf holds the row
// within its ends. Those less than 1 unit away are passed over, so a step visibly moves the row.
// The direction must not be 0, or the loop wouldn't end.
int ScrollSnap::NextFrom(int index, int direction) const {
    const auto count = static_cast<int>(LaidOutChildren(_scroll->content()->object()).size());
    if (index >= count) return -1;
    const float here = PointOf(index);
    do index += direction;
    while (index >= 0 && index < count && (isGap(index) || std::abs(PointOf(index) - here) < 1));
    return index < count ? index : -1;
}

void ScrollSnap::Step(int direction) {
    if (isLocked()) return;
    const int index = NextFrom(_index, direction);
    if (index >= 0) GlideTo(index);
}

// The index is set before the buttons and listeners, since both may read it.
void ScrollSnap::Choose(int index) {
    _index = index;
    UpdateButtons();
    chosen.Next(index);
}

void ScrollSnap::UpdateButtons() {
    if (_left) _left->SetActive(hasButtons && NextFrom(_index, -1) >= 0);
    if (_right) _right->SetActive(hasButtons && NextFrom(_index, 1) >= 0);
}

/// Goes on at the speed that the row has.
void ScrollSnap::GlideTo(int index) {
    // A glide under way keeps its own speed, so a new target doesn't make it jerk; otherwise the
    // speed of the drag is taken over.
    if (!_isGliding) _speed = _scroll->velocity.x;
    _scroll->velocity = {};
    _isGliding = true;
    Choose(index);
}

void ScrollSnap::PlaceAt(int index) {
    _isGliding = false;
    _scroll->velocity = {};
    Transform& row = *_scroll->content();
    row.anchoredPosition({PointOf(index), row.anchoredPosition().y});
    Choose(index);
}

void ScrollSnap::OnFrame() {
    // If the chosen child isn't laid out, the glide waits rather than ends.
    if (!_isGliding || _index >= static_cast<int>(LaidOutChildren(_scroll->content()->object()).size())) return;
    const float time = Stage::current().clock().deltaTime();
    Transform& row = *_scroll->content();
    const float target = PointOf(_index), way = row.anchoredPosition().x - target;
    // It rests only when it is both close and slow, so a row that rushes past its target isn't
    // caught there.
    _isGliding = std::abs(way) >= .1f || std::abs(_speed) >= 10;
    if (!_isGliding) return row.anchoredPosition({target, row.anchoredPosition().y});
    // A spring that doesn't swing: the row has weight, and it never jerks when it is let go.
    const float pull = _speed + Stiffness * way, left = std::exp(-Stiffness * time);
    row.anchoredPosition({target + (way + pull * time) * left, row.anchoredPosition().y});
    _speed = (_speed - Stiffness * pull * time) * left;
}

bool ScrollSnap::Receives(EventKind kind) const {
    return kind == EventKind::Drag || kind == EventKind::EndDrag || kind == EventKind::Scroll;
}

void ScrollSnap::OnEvent(EventKind kind, const EventData& data) {
    _isHeld = kind == EventKind::Drag;
    if (_isHeld) _isGliding = false;
    if (kind == EventKind::Scroll) Wheel(dynamic_cast<const PointerInputData&>(*data).scroll);
    if (kind != EventKind::EndDrag) return;
    if (isLocked()) return GlideTo(_index);
    // A row at -300 with a speed of -800 and a look-ahead of .25 seeks the child closest to -500.
    const int index = ClosestTo(_scroll->content()->anchoredPosition().x + _scroll->velocity.x * _lookAhead);
    if (index >= 0) GlideTo(index);
}

/// A notch of the wheel is a child, however finely a touchpad counts.
void ScrollSnap::Wheel(Vector2 notches) {
    // Negative y counts towards the next child. Parts of a notch add up: .6 and .6 make 1.2, which
    // is one step with .2 left over. What is left is dropped after the delay, so it doesn't count
    // towards a later turn.
    _wheel += notches.x - notches.y;
    _wheelEnd = Stage::current().After(_wheelDelay, [this] { _wheel = 0; });
    if (std::abs(_wheel) < 1) return;
    Step(_wheel > 0 ? 1 : -1);
    _wheel -= std::copysign(1.f, _wheel);
}

}  // namespace engine
