#pragma once

#include "engine/scene/Call.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Button : public Selectable {
public:
    static const ComponentClass type;

    Subject<Unit> clicked;

    /// As if the player had pressed it; does nothing while it isn't interactable.
    void Click();

    bool Receives(EventKind kind) const override;
    void OnEvent(EventKind kind, const EventData& data) override;

private:
    Call _click;
};

/// A switch. Objects show whether it is on. One that is alone switches off those beside it, and stays on when it is
/// pressed again, as tabs do.
class Toggle : public Selectable {
public:
    static const ComponentClass type;

    bool isOn() const { return _isOn; }
    /// Tells a change, whoever makes it.
    void isOn(bool value);
    Subject<bool> changed;

    bool Receives(EventKind kind) const override;
    void OnEvent(EventKind kind, const EventData& data) override;

protected:
    void OnCreated() override { ShowValue(); }

private:
    void ShowValue();

    bool _isOn = false, _isAlone = false;
    Ref<SceneObject> _on, _off;
    Call _change;
};

}  // namespace engine
