/*
 * Ties an input to the Selectable on the same object and reports events only while that widget can
 * be used. Submit is replayed as a touch. While everything else is blocked, a widget that was off
 * can be lit, and Unblock puts it out again.
 */
#include "ui/input/ButtonInput.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Selectable.h"

namespace game {

const engine::ComponentClass ButtonInput::type = engine::Describe<ButtonInput>("ButtonInput", {}, {}, &InputBase::type);

engine::Selectable* ButtonInput::Target() {
    if (!_target) _target = object().GetComponent<engine::Selectable>();
    return _target.get();
}

void ButtonInput::SetInteractable(bool isInteractable, bool isVisuallyInteractable) {
    Interactable = isInteractable;
    if (Target()) Target()->interactable(isVisuallyInteractable);
}

void ButtonInput::Block(bool isUsable) {
    InputBase::Block(isUsable);
    // Only a widget that was off is lit and marked, so Unblock never switches off one that was on
    // before.
    if (!isUsable || !Target() || Target()->interactable()) return;
    Target()->interactable(true);
    _isLitByBlock = true;
}

void ButtonInput::Unblock() {
    // Has to come before InputBase::Unblock, which empties the saved value. If that was cleared in
    // the meantime, the element keeps its present state and the widget stays on.
    if (std::exchange(_isLitByBlock, false) && TempInteractableValueForBlockEverythingFeature && Target())
        Target()->interactable(false);
    InputBase::Unblock();
}

bool ButtonInput::Receives(engine::EventKind kind) const {
    return kind == engine::EventKind::Submit || InputBase::Receives(kind);
}

void ButtonInput::OnEvent(engine::EventKind kind, const engine::EventData& data) {
    using engine::EventKind;
    if (kind != EventKind::Submit) return InputBase::OnEvent(kind, data);
    // Pressed by the keyboard it is pressed all the same.
    for (const EventKind touch : {EventKind::PointerDown, EventKind::PointerUp, EventKind::PointerClick})
        if (InputBase::Receives(touch)) InputBase::OnEvent(touch, data);
}

InputEntity* ButtonInput::PushEvent(InputEventType type, const engine::EventData& data) {
    // Without a Selectable nothing is reported.
    const bool isUsable = Target() && Target()->isActiveAndEnabled() && Target()->isInteractable();
    return isUsable ? InputBase::PushEvent(type, data) : nullptr;
}

}  // namespace game
