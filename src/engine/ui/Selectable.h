#pragma once

#include <string>
#include <vector>

#include "engine/rx/Observable.h"
#include "engine/ui/CanvasPart.h"
#include "engine/ui/EventReceiver.h"

namespace engine {

class Graphic;
class Image;

enum class SelectionState { Normal, Highlighted, Pressed, Selected, Disabled };

/// Below it everything stands on vellum, so that focus rings are darker.
class LightGround : public Component {
public:
    static const ComponentClass type;
};

/// What the player can point at, press and reach with the keyboard. Its image shows the state: sprites="frames/tool"
/// uses frames/tool-rest, -hover, -pressed, -focus and -disabled, as far as they exist.
class Selectable : public CanvasPart, public EventReceiver {
public:
    static const ComponentClass type;

    /// Its own switch; isInteractable also asks the groups that it is in.
    bool interactable() const { return _isInteractable; }
    void interactable(bool value);
    bool isInteractable() const;

    SelectionState state() const;
    Subject<SelectionState> stateChanged;

    void sprites(std::string name);

    bool Receives(EventKind kind) const override;
    void OnEvent(EventKind kind, const EventData& data) override;

    void SurroundChildren(Surroundings& surroundings) const override;
    void DrawAbove(Painter& painter) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShowState();
    void ColorLabel();

    bool _isInteractable = true, _isHovered = false, _isPressed = false, _isSelected = false;
    SelectionState _shown = SelectionState::Normal;
    std::string _sprites, _focus = "frames/focus";
    Ref<Image> _image;
    /// Its words and icons have another colour while it can't be used.
    Ref<SceneObject> _label;
    std::vector<std::pair<Ref<Graphic>, Color>> _labelColors;
    Color _disabledLabelColor{.81f, .76f, .65f, 1};
    /// How far words and icons on it move down while it is pressed.
    float _sink = 0;
};

}  // namespace engine
