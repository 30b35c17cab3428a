#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/EventReceiver.h"
#include "ui/InputEventType.h"

namespace engine {
class ViewScope;
}

namespace game {

/// "PointerClick: popup_open", or without a sound of its own just "PointerClick".
struct SoundTrigger {
    InputEventType TriggerKind{};
    std::string AudioClip;
};

void ReadValue(std::string_view text, const engine::ViewScope& scope, SoundTrigger& value);

/// The one for that kind of event; null without one.
const SoundTrigger* FindTrigger(const std::vector<SoundTrigger>& triggers, InputEventType kind);

/// Gives a control its sounds. Triggers that name none have the usual one, see InputSoundView.
class SoundInput final : public engine::Component, public engine::EventReceiver {
public:
    static const engine::ComponentClass type;

    bool Receives(engine::EventKind kind) const override;
    void OnEvent(engine::EventKind kind, const engine::EventData& data) override;

private:
    bool IsInteractable() const;

    std::vector<SoundTrigger> _inputSoundTriggers;
    /// Otherwise it sounds even where the control's button is off, as long as the control itself isn't.
    bool _watchForButtonInteractable = true;
};

}  // namespace game
