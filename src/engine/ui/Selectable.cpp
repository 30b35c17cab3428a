/*
 * Keeps track of hover, press and selection, and shows the state that follows from them. Events
 * and the interactable switch change the flags, then ShowState derives the state, colors the label
 * and picks the sprite; stateChanged is told after that, so listeners find the new look in place.
 * The children's sink and fade and the focus ring are worked out when asked for, from the shown
 * state and the flags.
 */
#include "engine/ui/Selectable.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"

namespace engine {

const ComponentClass Selectable::type =
    Describe<Selectable>("Selectable", {{"interactable", &Selectable::_isInteractable},
                                        {"sprites", &Selectable::_sprites},
                                        {"image", &Selectable::_image, Optional},
                                        {"label", &Selectable::_label, Optional},
                                        {"disabled-label-color", &Selectable::_disabledLabelColor},
                                        {"sink", &Selectable::_sink},
                                        {"focus", &Selectable::_focus}});

const ComponentClass LightGround::type = Describe<LightGround>("LightGround");

// Surroundings that forbid input block presses here, but state() looks at the own flag alone, so
// they don't bring on the disabled look.
bool Selectable::isInteractable() const { return _isInteractable && Canvas::SurroundingsOf(object()).isInteractable; }

void Selectable::interactable(bool value) {
    if (std::exchange(_isInteractable, value) == value) return;
    ShowState();
    stateChanged.Next(_shown);
}

// Several flags can hold at once; the order decides. One that is selected and hovered is Selected.
SelectionState Selectable::state() const {
    if (!_isInteractable) return SelectionState::Disabled;
    if (_isPressed) return SelectionState::Pressed;
    if (_isSelected) return SelectionState::Selected;
    return _isHovered ? SelectionState::Highlighted : SelectionState::Normal;
}

void Selectable::sprites(std::string name) {
    _sprites = std::move(name);
    ShowState();
}

void Selectable::ShowState() {
    const SelectionState before = std::exchange(_shown, state());
    // Labels are touched only on the way into or out of Disabled, the one state that colors them.
    if ((before == SelectionState::Disabled) != (_shown == SelectionState::Disabled)) ColorLabel();
    Image* image = _image ? _image.get() : object().GetComponent<Image>();
    if (_sprites.empty() || !image) return;
    // From the strongest to the weakest. A missing sprite falls through to the next that applies:
    // pressed and hovered without a "-pressed" sprite shows "-hover", then "-rest", then the bare
    // name. If none is found, the image keeps what it has.
    const std::pair<bool, const char*> endings[] = {
        {!_isInteractable, "-disabled"}, {_isPressed, "-pressed"}, {_isSelected, "-focus"},
        {_isHovered, "-hover"},          {true, "-rest"},          {true, ""}};
    for (const auto& [applies, ending] : endings) {
        SpritePtr sprite = applies ? Sprite::Find(_sprites + ending) : nullptr;
        if (sprite) return image->sprite(std::move(sprite));
    }
}

void Selectable::ColorLabel() {
    // The old colors go back before new ones are noted; otherwise a second call while disabled
    // would note the disabled color as the original.
    for (const auto& [part, color] : std::exchange(_labelColors, {}))
        if (part) part->color(color);
    if (!_label || _shown != SelectionState::Disabled) return;
    for (Graphic* part : _label->GetComponentsInChildren<Graphic>(true)) {
        _labelColors.emplace_back(*part, part->color());
        part->color(_disabledLabelColor);
    }
}

bool Selectable::Receives(EventKind kind) const {
    switch (kind) {
        case EventKind::PointerEnter:
        case EventKind::PointerExit:
        case EventKind::PointerDown:
        case EventKind::PointerUp:
        case EventKind::Select:
        case EventKind::Deselect: return true;
        default: return false;
    }
}

void Selectable::OnEvent(EventKind kind, const EventData&) {
    switch (kind) {
        case EventKind::PointerEnter: _isHovered = true; break;
        case EventKind::PointerExit: _isHovered = false; break;
        // Hover and selection are noted even while input is blocked, so they are right once it is
        // allowed again; a press isn't.
        case EventKind::PointerDown: _isPressed = isInteractable(); break;
        case EventKind::PointerUp: _isPressed = false; break;
        case EventKind::Select: _isSelected = true; break;
        case EventKind::Deselect: _isSelected = false; break;
        default: break;
    }
    const SelectionState before = _shown;
    ShowState();
    // A change of flags that leaves the state alone, such as a hover while selected, isn't told.
    if (_shown != before) stateChanged.Next(_shown);
}

void Selectable::OnEnabled() { ShowState(); }

// The matching exit, release or deselect may not arrive while this is off. The look catches up in
// OnEnabled.
void Selectable::OnDisabled() { _isHovered = _isPressed = _isSelected = false; }

void Selectable::SurroundChildren(Surroundings& surroundings) const {
    // A key that can't be used lies as flat as one that is pressed.
    if (_shown == SelectionState::Pressed || _shown == SelectionState::Disabled) surroundings.shift.y -= _sink;
    // Multiplied, so it adds to the fading of what lies around it: .5 outside makes .31.
    if (_shown == SelectionState::Disabled) surroundings.alpha *= .62f;
}

void Selectable::DrawAbove(Painter& painter) {
    if (!_isSelected || !EventSystem::current().hasVisibleFocus()) return;
    // One LightGround on an object above is enough to choose the light ring.
    const SpritePtr ring = Sprite::Find(_focus + (object().GetComponentInParent<LightGround>() ? "-light" : "-dark"));
    if (!ring) return;
    const Rectangle area = transform().rectangle();
    const Insets& outset = ring->outset;
    // The ring lies around the area: a width of 100 with outsets of 6 left and right is drawn 112
    // wide, starting 6 further left.
    painter.DrawSliced(*ring,
                       {area.x - outset.left, area.y - outset.bottom, area.width + outset.left + outset.right,
                        area.height + outset.top + outset.bottom},
                       {});
}

}  // namespace engine
