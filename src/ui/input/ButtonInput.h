#pragma once

#include "ui/input/InputBase.h"

namespace engine {
class Selectable;
}

namespace game {

/// For buttons, toggles and all else that can be switched off: it reports only what its widget takes.
class ButtonInput final : public InputBase {
public:
    static const engine::ComponentClass type;

    /// Leaves its look as it is.
    void SetInteractable(bool isInteractable) { Interactable = isInteractable; }
    void SetInteractable(bool isInteractable, bool isVisuallyInteractable);

    void Block(bool isUsable) override;
    void Unblock() override;

    bool Receives(engine::EventKind kind) const override;
    void OnEvent(engine::EventKind kind, const engine::EventData& data) override;

protected:
    InputEntity* PushEvent(InputEventType type, const engine::EventData& data) override;

private:
    engine::Selectable* Target();

    engine::Ref<engine::Selectable> _target;
    /// It was switched off, and looks switched on while everything else is blocked.
    bool _isLitByBlock = false;
};

}  // namespace game
