#pragma once

#include <optional>
#include <string>

#include "app/ViewBase.h"
#include "engine/ui/EventReceiver.h"
#include "ui/InputEventType.h"

namespace game {

class InputEntity;

/// A control as the game's logic knows it. What the player does to it becomes an entity with InputEvent, which the
/// HandleViewInputSystem of its view finds in the next pass of the systems.
class InputBase : public engine::Component, public engine::EventReceiver, public IInputBase {
public:
    static const engine::ComponentClass type;

    /// Its name in ViewsLookup.
    std::string ElementAlias;
    /// One that isn't reports nothing, whatever it looks like.
    bool Interactable = true;
    /// Interactable as it was before everything was blocked. Who clears it keeps what the element is now.
    std::optional<bool> TempInteractableValueForBlockEverythingFeature;

    /// The view that it belongs to; null only by a mistake of the screen.
    ViewBase* View() const;
    int ViewAlias() const;

    virtual void Block(bool isUsable);
    virtual void Unblock();

    bool Receives(engine::EventKind kind) const override;
    void OnEvent(engine::EventKind kind, const engine::EventData& data) override;

protected:
    /// Null when the event isn't wanted now.
    virtual InputEntity* PushEvent(InputEventType type, const engine::EventData& data);

private:
    /// Clicks, and what else its view handles.
    bool Reports(InputEventType type) const;
    bool Accepts(InputEventType type, const engine::EventData& data) const;

    mutable engine::Ref<ViewBase> _view;
};

}  // namespace game
