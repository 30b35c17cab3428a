#pragma once

#include <memory>

#include "engine/Math.h"
#include "engine/scene/Ref.h"

namespace engine {

class SceneObject;

enum class EventKind {
    PointerEnter,
    PointerExit,
    PointerDown,
    PointerUp,
    PointerClick,
    Drag,
    Drop,
    Scroll,
    UpdateSelected,
    Select,
    Deselect,
    Move,
    InitializePotentialDrag,
    BeginDrag,
    EndDrag,
    Submit,
    Cancel,
};

/// What an event carries.
struct InputEventData {
    virtual ~InputEventData() = default;
};

struct PointerInputData : InputEventData {
    /// 0 is the left one, or a finger.
    int button = 0;
    /// In pixels of the window, from its bottom left corner.
    Vector2 position, pressPosition;
    /// Since the last event.
    Vector2 delta;
    /// Of the wheel, in notches.
    Vector2 scroll;
    /// What is under the pointer, and what is being dragged.
    Ref<SceneObject> touched, dragged;
};

using EventData = std::shared_ptr<InputEventData>;

/// A component that hears what the player does to its object. Each event goes to the nearest object, upwards from
/// where it happened, that has a receiver of its kind, and there to all of them.
class EventReceiver {
public:
    virtual ~EventReceiver() = default;
    virtual bool Receives(EventKind kind) const = 0;
    virtual void OnEvent(EventKind kind, const EventData& data) = 0;
};

}  // namespace engine
