#pragma once

#include "engine/platform/Window.h"
#include "engine/scene/Call.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Text;

/// What became of the keyboard on the screen, or of what stands for it.
enum class KeyboardStatus { Visible, Done, Canceled, LostFocus };

/// One line to type.
class TextField : public Selectable, public KeyReceiver {
public:
    static const ComponentClass type;

    const std::string& text() const { return _value; }
    /// Tells a change, whoever makes it.
    void text(std::string text);
    /// In characters; 0 means any.
    int characterLimit = 0;

    void Activate();
    void Deactivate();
    KeyboardStatus keyboardStatus() const { return _status; }

    Subject<std::string> changed, endEdit, selected, deselected;

    void OnEvent(EventKind kind, const EventData& data) override;
    bool Receives(EventKind kind) const override;
    bool OnKey(Key key, bool isShift) override;
    void OnTyped(const std::string& text) override;

    void DrawAbove(Painter& painter) override;
    /// In the field that wants it, if there is one.
    static std::optional<Typing> typing();

protected:
    void OnCreated() override;
    void OnDisabled() override;

private:
    void End(KeyboardStatus status);
    /// Puts text in the place of what is selected.
    void Insert(std::string text);
    void MoveCaret(std::size_t place, bool isShift);
    std::size_t Before(std::size_t place) const;
    std::size_t After(std::size_t place) const;
    void ShowText();
    /// Moves a text that is longer than the field.
    void KeepCaretInView();

    std::string _value, _valueBefore;
    std::size_t _caret = 0, _anchor = 0;
    bool _isActive = false;
    KeyboardStatus _status = KeyboardStatus::Done;
    double _caretSince = 0;
    float _scroll = 0;
    Ref<Text> _text;
    Ref<SceneObject> _placeholder;
    Call _change, _end;
};

}  // namespace engine
