/*
 * Turns a scroll view's visible share and position into anchors for a thumb late in the frame, and
 * pointer input on the bar back into a position. Neither is stored here. Both directions read the
 * scroll view afresh, so the thumb follows whatever has moved the content.
 */
#include "engine/ui/ScrollBar.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScrollView.h"

namespace engine {

const ComponentClass ScrollBar::type = Describe<ScrollBar>(
    "ScrollBar",
    {{"scroll", &ScrollBar::_scroll}, {"thumb", &ScrollBar::_thumb}, {"horizontal", &ScrollBar::_isHorizontal}});

void ScrollBar::OnLateFrame() {
    const Vector2 shares = _scroll->visibleShare(), places = _scroll->normalizedPosition();
    const float share = _isHorizontal ? shares.x : shares.y;
    for (SceneObject* part : object().children()) part->SetActive(share < 1);
    // The thumb's start can travel over 1 - share: share .25 at position .5 spans .375 to .625.
    // The clamp keeps it on the bar while the content is pulled beyond an end.
    const float start = std::clamp(_isHorizontal ? places.x : places.y, 0.f, 1.f) * (1 - share);
    if (_isHorizontal)
        _thumb->anchors({start, 0}, {start + share, 1});
    else
        _thumb->anchors({0, start}, {1, start + share});
}

bool ScrollBar::Receives(EventKind kind) const { return kind == EventKind::PointerDown || kind == EventKind::Drag; }

/// The middle of the thumb follows the pointer.
void ScrollBar::OnEvent(EventKind, const EventData& data) {
    const auto* pointer = dynamic_cast<const PointerInputData*>(data.get());
    if (!pointer) return;
    const Rectangle area = transform().worldRectangle();
    const Vector2 finger = Screen::current().ToWorld(pointer->position), shares = _scroll->visibleShare();
    // Undoes the sum of OnLateFrame: with share .25, a pointer at .5 gives (.5 - .125) / .75 = .5.
    // A share of 1 leaves nothing to travel and would divide by zero.
    const auto place = [](float way, float length, float share) {
        return share < 1 ? std::clamp((way / length - share / 2) / (1 - share), 0.f, 1.f) : 0;
    };
    Vector2 position = _scroll->normalizedPosition();
    if (_isHorizontal)
        position.x = place(finger.x - area.x, area.width, shares.x);
    else
        position.y = place(finger.y - area.y, area.height, shares.y);
    _scroll->normalizedPosition(position);
}

}  // namespace engine
