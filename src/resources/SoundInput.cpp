/*
 * Turns input events on a control into sound requests. The view's text gives a list of triggers,
 * Receives lets through the kinds that have one, and OnEvent checks the control and creates a
 * SoundInput entity with the clip.
 */
#include "resources/SoundInput.h"

#include <algorithm>

#include "contexts/Contexts.h"
#include "contexts/Sound.h"
#include "engine/audio/SoundClip.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Selectable.h"
#include "ui/input/InputBase.h"

namespace game {

const engine::ComponentClass SoundInput::type = engine::Describe<SoundInput>(
    "SoundInput",
    {{"triggers", &SoundInput::_inputSoundTriggers}, {"watches-button", &SoundInput::_watchForButtonInteractable}});

void ReadValue(std::string_view text, const engine::ViewScope& scope, SoundTrigger& value) {
    const std::vector<std::string_view> parts = engine::SplitList(text, ':');
    engine::ReadValue(parts[0], scope, value.TriggerKind);
    if (parts.size() < 2) return;
    engine::SoundClipPtr clip;
    engine::ReadValue(parts[1], scope, clip);
    // Only the name is kept; OnEvent looks the clip up at each event.
    value.AudioClip = parts[1];
}

const SoundTrigger* FindTrigger(const std::vector<SoundTrigger>& triggers, InputEventType kind) {
    // With two triggers of one kind the first counts. The pointer goes into the vector and is
    // valid only until that changes.
    const auto found = std::ranges::find(triggers, kind, &SoundTrigger::TriggerKind);
    return found == triggers.end() ? nullptr : &*found;
}

bool SoundInput::Receives(engine::EventKind kind) const {
    // The cast needs both enums to number their kinds alike.
    return FindTrigger(_inputSoundTriggers, static_cast<InputEventType>(kind)) != nullptr;
}

bool SoundInput::IsInteractable() const {
    const auto* input = object().GetComponent<InputBase>();
    // Without watching, an InputBase is required; with it, the InputBase is optional but a
    // Selectable is required.
    if (!_watchForButtonInteractable) return input && input->Interactable;
    const auto* button = object().GetComponent<engine::Selectable>();
    return (!input || input->Interactable) && button && button->isInteractable();
}

void SoundInput::OnEvent(engine::EventKind kind, const engine::EventData& data) {
    const auto* pointer = dynamic_cast<const engine::PointerInputData*>(data.get());
    // Pointer events count for button 0 only; events without pointer data pass.
    if (pointer && pointer->button != 0) return;
    if (!IsInteractable()) return;
    const auto type = static_cast<InputEventType>(kind);
    // Relies on Receives having accepted this kind, since FindTrigger gives null for others.
    const std::string& clip = FindTrigger(_inputSoundTriggers, type)->AudioClip;
    Contexts::sharedInstance().sound().CreateEntity().AddSoundInput(type, engine::SoundClip::Find(clip));
}

}  // namespace game
