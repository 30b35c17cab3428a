/*
 * Reports a slider's changes of value as Drag events. The pointer's own drags are not passed on
 * but stored, and the next change of value sends the latest of them along.
 */
#include "ui/input/SliderInput.h"

#include "contexts/Input.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Slider.h"

namespace game {

const engine::ComponentClass SliderInput::type = engine::Describe<SliderInput>("SliderInput", {}, {}, &InputBase::type);

void SliderInput::OnEvent(engine::EventKind kind, const engine::EventData& data) {
    if (kind == engine::EventKind::Drag)
        _pointerEventData = data;
    else
        InputBase::OnEvent(kind, data);
}

void SliderInput::OnEnabled() {
    _valueChanges = object().GetComponent<engine::Slider>()->changed([this](float value) {
        // PushEvent may give no entity; then this value goes unreported.
        if (InputEntity* event = PushEvent(InputEventType::Drag, _pointerEventData)) event->AddSliderInput(value);
    });
}

}  // namespace game
