#pragma once

#include <string>
#include <vector>

#include "engine/platform/Window.h"
#include "engine/ui/EventReceiver.h"

namespace engine {

/// A component that keys and typed text reach while its object is selected.
class KeyReceiver {
public:
    virtual ~KeyReceiver() = default;
    virtual bool OnKey(Key key, bool isShift) = 0;  ///< false when it has no use for the key
    virtual void OnTyped(const std::string& text) = 0;
};

/// Turns what the window reports into events for scene objects. Mouse and finger are one pointer.
class EventSystem {
public:
    static EventSystem& current();

    /// Once a frame, with what has happened since the last.
    void Update(const std::vector<WindowEvent>& events);
    /// Forgets the pointer and the selection, as at the start.
    void Reset();

    /// In pixels of the window, from its bottom left corner.
    Vector2 position() const { return _position; }
    bool isDown() const { return _isDown; }
    /// In this frame; of the left button or the finger.
    bool wentDown() const { return _wentDown; }
    bool wentUp() const { return _wentUp; }
    float wheel() const { return _wheel; }
    bool wentDown(Key key) const;
    /// In this frame.
    const std::string& typed() const { return _typed; }

    SceneObject* selected() const { return _selected.get(); }
    void Select(SceneObject* object);
    /// Chosen by keyboard, so it shows a ring.
    bool hasVisibleFocus() const { return _hasVisibleFocus; }

    /// The nearest object upwards that has a receiver of that kind.
    static SceneObject* ReceiverOf(SceneObject* object, EventKind kind);
    /// Sends an event there; null when nobody receives it.
    static SceneObject* Send(SceneObject* object, EventKind kind, const EventData& data);
    /// A finger could touch it.
    static bool IsInFront(SceneObject& control);

private:
    void MovePointer(Vector2 position);
    void PressPointer();
    void ReleasePointer();
    void Hover(SceneObject* object);
    void PressKey(Key key, bool isShift);
    void MoveFocus(Key key, bool isShift);
    EventData Data(Vector2 delta = {}) const;

    static constexpr Vector2 Nowhere{-1, -1};

    Vector2 _position = Nowhere, _pressPosition;
    int _button = 0;
    bool _isDown = false, _isFingerUp = false, _wentDown = false, _wentUp = false, _hasVisibleFocus = false,
         _isClick = false, _isDragging = false;
    float _wheel = 0;
    std::vector<Key> _keys;
    std::string _typed;
    Ref<SceneObject> _touched, _pressed, _clicked, _dragged, _selected;
    std::vector<Ref<SceneObject>> _hovered;
};

}  // namespace engine
