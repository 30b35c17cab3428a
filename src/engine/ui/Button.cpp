/*
 * Turns clicks and submits into button presses and switch changes. Both classes hand every event
 * to Selectable first and then ask isPress whether it counts. Each tells its observers before it
 * runs the call from its described fields.
 */
#include "engine/ui/Button.h"

#include "engine/scene/Fields.h"

namespace engine {

const ComponentClass Button::type =
    Describe<Button>("Button", {{"click", &Button::_click}}, {{"Click", &Button::Click}}, &Selectable::type);

const ComponentClass Toggle::type = Describe<Toggle>("Toggle",
                                                     {{"is-on", &Toggle::_isOn},
                                                      {"alone", &Toggle::_isAlone},
                                                      {"on", &Toggle::_on, Optional},
                                                      {"off", &Toggle::_off, Optional},
                                                      {"change", &Toggle::_change}},
                                                     {}, &Selectable::type);

// A click without pointer data counts as a press; one with data must come from button 0.
static bool isPress(EventKind kind, const EventData& data) {
    if (kind == EventKind::Submit) return true;
    const auto* pointer = dynamic_cast<const PointerInputData*>(data.get());
    return kind == EventKind::PointerClick && (!pointer || pointer->button == 0);
}

void Button::Click() {
    if (!isActiveAndEnabled() || !isInteractable()) return;
    clicked.Next({});
    _click();
}

bool Button::Receives(EventKind kind) const {
    return kind == EventKind::PointerClick || kind == EventKind::Submit || Selectable::Receives(kind);
}

void Button::OnEvent(EventKind kind, const EventData& data) {
    Selectable::OnEvent(kind, data);
    if (isPress(kind, data)) Click();
}

void Toggle::isOn(bool value) {
    // Ends the round among siblings too: those switched off here don't switch others.
    if (value == _isOn) return;
    // Set before anyone is told, so listeners read the new value. Siblings tell their change
    // before this one does.
    _isOn = value;
    ShowValue();
    if (_isAlone && value && object().parent()) {
        for (SceneObject* sibling : object().parent()->children())
            if (Toggle* other = sibling->GetComponent<Toggle>(); other && other != this) other->isOn(false);
    }
    changed.Next(value);
    _change(value ? "true" : "false");
}

void Toggle::ShowValue() {
    if (_on) _on->SetActive(_isOn);
    if (_off) _off->SetActive(!_isOn);
}

bool Toggle::Receives(EventKind kind) const {
    return kind == EventKind::PointerClick || kind == EventKind::Submit || Selectable::Receives(kind);
}

void Toggle::OnEvent(EventKind kind, const EventData& data) {
    Selectable::OnEvent(kind, data);
    // A lone toggle asks for on even when it is on, which isOn then ignores.
    if (isPress(kind, data) && isInteractable()) isOn(_isAlone || !_isOn);
}

}  // namespace engine
