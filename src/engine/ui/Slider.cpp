/*
 * Turns a number into the anchors of a fill and a handle, and a pointer's place back into a
 * number. Code, pointer and range() all go through value(), which tells listeners only if the
 * stored number really differs. SetValueSilently rounds, clamps and places the parts without
 * telling anyone; Draw uses it when _value no longer equals _shown.
 */
#include "engine/ui/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/ui/Screen.h"

namespace engine {

const ComponentClass Slider::type = Describe<Slider>("Slider",
                                                     {{"value", &Slider::_value},
                                                      {"from", &Slider::_smallest},
                                                      {"to", &Slider::_largest},
                                                      {"whole", &Slider::_isWhole},
                                                      {"fill", &Slider::_fill, Optional},
                                                      {"handle", &Slider::_handle, Optional},
                                                      {"change", &Slider::_change}},
                                                     {}, &Selectable::type);

void Slider::value(float value) {
    const float before = _value;
    SetValueSilently(value);
    // Compared after clamping: with 5 as the largest and the value at 5, asking for 7 tells
    // nothing.
    if (_value == before) return;
    changed.Next(_value);
    _change(std::to_string(_value));
}

void Slider::range(float smallest, float largest) {
    _smallest = smallest;
    _largest = largest;
    // The old value goes through again, so it is brought within the new ends and listeners hear if
    // that moved it.
    value(_value);
}

void Slider::SetValueSilently(float value) {
    // std::clamp needs its lower limit not above the upper one; if the ends are crossed, both
    // become _smallest.
    _value = std::clamp(_isWhole ? std::round(value) : value, _smallest, std::max(_smallest, _largest));
    _shown = _value;
    // 2 between 1 and 5 gives .25; equal ends would divide by zero.
    const float share = _largest > _smallest ? (_value - _smallest) / (_largest - _smallest) : 0;
    if (_fill) _fill->anchors(_fill->anchorMin(), {share, _fill->anchorMax().y});
    if (_handle) _handle->anchors({share, _handle->anchorMin().y}, {share, _handle->anchorMax().y});
}

void Slider::Draw(Painter&) {
    if (_value != _shown) SetValueSilently(_value);  // a clip has moved it
}

bool Slider::Receives(EventKind kind) const {
    if (Selectable::Receives(kind)) return true;
    return _handle && (kind == EventKind::Drag || kind == EventKind::Move);
}

void Slider::Follow(Vector2 pointer) {
    const Rectangle area = transform().rectangle();
    // The pointer is taken into the slider's own space: with x -100 and width 200, a place of 50
    // gives .75 of the range.
    const Vector2 place = transform().worldToLocal().Point(Screen::current().ToWorld(pointer)).xy();
    if (area.width > 0) value(Lerp(_smallest, _largest, std::clamp((place.x - area.x) / area.width, 0.f, 1.f)));
}

void Slider::OnEvent(EventKind kind, const EventData& data) {
    Selectable::OnEvent(kind, data);
    const auto* pointer = dynamic_cast<const PointerInputData*>(data.get());
    const bool follows = kind == EventKind::PointerDown || kind == EventKind::Drag;
    if (follows && _handle && pointer && pointer->button == 0 && isInteractable()) Follow(pointer->position);
}

}  // namespace engine
