/*
 * Turns one frame of window events into calls on the receivers of scene objects. Update clears
 * what counts for a single frame, passes the events in order to the pointer and key steps, then
 * looks again beneath a resting pointer and lets the selected object tick. An event climbs from
 * where it happened to the nearest object with an enabled receiver of its kind. A press settles
 * who gets the later release, click and drag. Handlers may change the scene at any moment, so
 * those objects are held as Refs and tested again before use.
 */
#include "engine/ui/EventSystem.h"

#include <algorithm>
#include <limits>

#include "engine/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Selectable.h"

namespace engine {

/// A press that moves further is a drag, in pixels of the 1920 x 1080 screen.
constexpr float DragThreshold = 12;

EventSystem& EventSystem::current() {
    static EventSystem system;
    return system;
}

// Drops the held objects silently: no Deselect, PointerExit or EndDrag goes out.
void EventSystem::Reset() { *this = {}; }

// Whatever implements EventReceiver must also be a Component, or the cast to a reference throws.
// Disabled receivers are left out, so events climb past an object that has no others.
static std::vector<EventReceiver*> Receivers(const SceneObject& object, EventKind kind) {
    std::vector<EventReceiver*> receivers = object.GetComponents<EventReceiver>();
    std::erase_if(receivers, [kind](EventReceiver* receiver) {
        return !dynamic_cast<Component&>(*receiver).isActiveAndEnabled() || !receiver->Receives(kind);
    });
    return receivers;
}

// Gives null for a null object, and also when the climb passes the root without finding a
// receiver.
SceneObject* EventSystem::ReceiverOf(SceneObject* object, EventKind kind) {
    while (object && Receivers(*object, kind).empty()) object = object->parent();
    return object;
}

// The receivers are gathered as Refs before the first call, since a handler may destroy its
// neighbours; those are then skipped. An exception from one is logged and the others still hear
// the event.
static void Tell(SceneObject& object, EventKind kind, const EventData& data) {
    std::vector<Ref<Component>> receivers;
    for (EventReceiver* receiver : Receivers(object, kind)) receivers.emplace_back(dynamic_cast<Component&>(*receiver));
    for (const Ref<Component>& receiver : receivers) {
        if (!receiver) continue;
        try {
            dynamic_cast<EventReceiver&>(*receiver).OnEvent(kind, data);
        } catch (...) {
            LogException("An input event of " + object.path());
        }
    }
}

SceneObject* EventSystem::Send(SceneObject* object, EventKind kind, const EventData& data) {
    SceneObject* receiver = ReceiverOf(object, kind);
    if (receiver) Tell(*receiver, kind, data);
    return receiver;
}

// The dragged object is filled in only once the drag has begun, so a mere press does not look like
// one.
EventData EventSystem::Data(Vector2 delta) const {
    auto data = std::make_shared<PointerInputData>();
    data->button = _button;
    data->position = _position;
    data->pressPosition = _pressPosition;
    data->delta = delta;
    data->scroll = {0, _wheel};
    data->touched = _touched;
    if (_isDragging) data->dragged = _dragged;
    return data;
}

// The new selection is stored before anybody is told, so handlers already see it. A Deselect
// handler may select something else; the second test then keeps the outdated object from hearing
// Select.
void EventSystem::Select(SceneObject* object) {
    if (object == _selected.get()) return;
    const Ref<SceneObject> old = _selected;
    _selected = object;
    const auto data = std::make_shared<InputEventData>();
    if (old) Tell(*old, EventKind::Deselect, data);
    if (object && _selected.get() == object) Tell(*object, EventKind::Select, data);
}

// Compares the chain from the object up to its root with the chain of the last call and tells only
// the difference. When the pointer goes from one button to another in the same panel, the first
// gets PointerExit, the second PointerEnter, and the panel hears nothing.
void EventSystem::Hover(SceneObject* object) {
    std::vector<Ref<SceneObject>> now;
    for (SceneObject* above = object; above; above = above->parent()) now.emplace_back(*above);
    const std::vector<Ref<SceneObject>> before = std::exchange(_hovered, now);
    const EventData data = Data();
    for (const auto& left : before)
        if (left && std::ranges::find(now, left) == now.end()) Tell(*left, EventKind::PointerExit, data);
    for (const auto& entered : now)
        if (entered && std::ranges::find(before, entered) == before.end())
            Tell(*entered, EventKind::PointerEnter, data);
}

void EventSystem::MovePointer(Vector2 position) {
    const Vector2 delta = position - _position;
    _position = position;
    _touched = position == Nowhere ? nullptr : Canvas::ObjectAt(Screen::current().ToWorld(position));
    Hover(_touched.get());
    // Hovering is up to date by now; the rest concerns drags, which need a held button, somebody
    // to drag and real movement.
    if (!_isDown || !_dragged || delta == Vector2()) return;
    if (!_isDragging) {
        // The threshold is scaled to window pixels: at a scale of 0.5 a drag begins after 6 of
        // them.
        if (Length(position - _pressPosition) < DragThreshold * Screen::current().scale()) return;
        _isDragging = true;
        // When another object was pressed than the one to be dragged, it is let go early and the
        // click is off. An object that takes both stays pressed and can still be clicked.
        if (_pressed && !(_pressed == _dragged)) {
            Tell(*_pressed, EventKind::PointerUp, Data());
            _pressed = nullptr;
            _isClick = false;
        }
        // BeginDrag carries the whole way since the press, the Drag after it only the last step.
        // The handler may have removed the object, hence the test in between.
        if (_dragged) Tell(*_dragged, EventKind::BeginDrag, Data(position - _pressPosition));
        if (!_dragged) return;
    }
    Tell(*_dragged, EventKind::Drag, Data(delta));
}

void EventSystem::PressPointer() {
    _pressPosition = _position;
    _isDown = _isClick = true;
    _isDragging = _hasVisibleFocus = false;
    SceneObject* touched = _touched.get();
    // A press where nothing upwards receives Select clears the selection.
    Select(ReceiverOf(touched, EventKind::Select));
    // The targets of click and drag are settled before PointerDown, whose handlers may rearrange
    // the scene.
    _clicked = ReceiverOf(_touched.get(), EventKind::PointerClick);
    _dragged = ReceiverOf(_touched.get(), EventKind::Drag);
    _pressed = Send(_touched.get(), EventKind::PointerDown, Data());
    // Without a receiver for PointerDown the click target counts as pressed, so that it still gets
    // PointerUp.
    if (!_pressed) _pressed = _clicked;
    if (_dragged) Tell(*_dragged, EventKind::InitializePotentialDrag, Data());
}

// The order is PointerUp, then click or drop, then EndDrag. The dragging flag falls last, because
// Data needs it to name the dragged object in Drop and EndDrag.
void EventSystem::ReleasePointer() {
    if (!_isDown) return;
    _isDown = false;
    if (_pressed) Tell(*_pressed, EventKind::PointerUp, Data());
    // Receivers are compared, not touched objects: a press on a button's icon and a release on its
    // label is still a click.
    if (_isClick && _clicked && ReceiverOf(_touched.get(), EventKind::PointerClick) == _clicked.get()) {
        Tell(*_clicked, EventKind::PointerClick, Data());
    } else if (_isDragging) {
        Send(_touched.get(), EventKind::Drop, Data());
    }
    if (_isDragging && _dragged) Tell(*_dragged, EventKind::EndDrag, Data());
    _isDragging = false;
    _pressed = _clicked = _dragged = nullptr;
}

bool EventSystem::wentDown(Key key) const { return std::ranges::find(_keys, key) != _keys.end(); }

// Judges by the centre alone. Climbing from the frontmost object lets a label that lies on the
// control count as the control itself.
bool EventSystem::IsInFront(SceneObject& control) {
    const Vector2 centre = control.transform().worldRectangle().center();
    const SceneObject* front = Screen::current().world().Contains(centre) ? Canvas::ObjectAt(centre) : nullptr;
    while (front && front != &control) front = front->parent();
    return front;
}

void EventSystem::PressKey(Key key, bool isShift) {
    _keys.push_back(key);
    const auto plain = std::make_shared<InputEventData>();
    if (_selected) {
        // The selected object is asked first, and the first receiver with a use for the key ends
        // the matter. The key stays listed for wentDown, except a used Escape.
        for (KeyReceiver* receiver : _selected->GetComponents<KeyReceiver>()) {
            if (!receiver->OnKey(key, isShift)) continue;
            if (key == Key::Escape) _keys.pop_back();  // it has done its work: nothing shall close as well
            return;
        }
    }
    switch (key) {
        case Key::Tab:
        case Key::Left:
        case Key::Right:
        case Key::Up:
        case Key::Down:
            // An arrow moves the focus only if nobody from the selected object upwards receives
            // Move; Tab skips that question.
            if (key != Key::Tab && _selected && Send(_selected.get(), EventKind::Move, plain)) return;
            MoveFocus(key, isShift);
            break;
        case Key::Enter:
        case Key::Space:
            // Pressing the pointer clears the visible focus, so these keys submit only what was
            // reached by keyboard and is not covered.
            if (_hasVisibleFocus && _selected && IsInFront(*_selected)) Send(_selected.get(), EventKind::Submit, plain);
            break;
        case Key::Escape: Send(_selected.get(), EventKind::Cancel, plain); break;
        default: break;
    }
}

/// Tab follows the order of the screen's tree, arrows go to the nearest control in their direction.
void EventSystem::MoveFocus(Key key, bool isShift) {
    // Controls whose centre is covered or off the screen are left out, so the focus does not
    // wander behind a dialog.
    std::vector<Selectable*> reachable;
    for (Selectable* control : Stage::current().FindAll<Selectable>())
        if (control->isInteractable() && IsInFront(control->object())) reachable.push_back(control);
    if (reachable.empty()) return;
    const auto isSelected = [this](const Selectable* control) { return &control->object() == _selected.get(); };
    const auto now = std::ranges::find_if(reachable, isSelected);
    Selectable* next = nullptr;
    if (now == reachable.end()) {
        next = key == Key::Tab && isShift ? reachable.back() : reachable.front();
    } else if (key == Key::Tab) {
        const auto count = static_cast<std::ptrdiff_t>(reachable.size());
        // Going back is a step of count - 1: of three controls, from index 0 it leads to (0 + 2) %
        // 3 = 2.
        next = reachable[static_cast<std::size_t>((now - reachable.begin() + (isShift ? count - 1 : 1)) % count)];
    } else {
        const Vector2 from = (*now)->transform().worldRectangle().center();
        const Vector2 way = key == Key::Left    ? Vector2(-1, 0)
                            : key == Key::Right ? Vector2(1, 0)
                            : key == Key::Up    ? Vector2(0, 1)
                                                : Vector2(0, -1);
        float nearest = std::numeric_limits<float>::max();
        for (Selectable* control : reachable) {
            const Vector2 to = control->transform().worldRectangle().center() - from;
            const float ahead = to.x * way.x + to.y * way.y, aside = std::abs(to.x * way.y) + std::abs(to.y * way.x);
            // Distance aside counts double: 100 straight ahead scores 100 and beats 60 ahead with
            // 30 aside, which scores 120. Asking for at least 1 ahead also rules out the present
            // control.
            if (ahead < 1 || ahead + 2 * aside >= nearest) continue;
            nearest = ahead + 2 * aside;
            next = control;
        }
    }
    _hasVisibleFocus = true;
    if (next) Select(&next->object());
}

void EventSystem::Update(const std::vector<WindowEvent>& events) {
    using Kind = WindowEvent::Kind;
    _wentDown = _wentUp = false;
    _wheel = 0;
    _keys.clear();
    _typed.clear();
    // Until now everybody could see what it was lifted from.
    if (std::exchange(_isFingerUp, false)) MovePointer(Nowhere);
    bool hasMoved = false;
    for (std::size_t i = 0; i < events.size(); ++i) {
        const WindowEvent& event = events[i];
        switch (event.kind) {
            case Kind::PointerMoved:
                // Only the last of several moves counts.
                if (i + 1 < events.size() && events[i + 1].kind == Kind::PointerMoved) break;
                MovePointer(event.position);
                hasMoved = true;
                break;
            case Kind::PointerDown:
                // One press at a time: further buttons are ignored until the first is released.
                if (_isDown) break;
                _button = event.button;
                _wentDown |= event.button == 0;
                MovePointer(event.position);
                PressPointer();
                break;
            case Kind::PointerUp:
                if (event.button != _button) break;
                _wentUp |= event.button == 0;
                MovePointer(event.position);
                ReleasePointer();
                _isFingerUp = event.isFinger;
                break;
            case Kind::Focused:
                if (event.isOn) break;
                [[fallthrough]];  // whoever lets go now does so somewhere else
            case Kind::PointerLost:
                // With nothing touched, ReleasePointer finds neither click nor drop, yet PointerUp
                // and EndDrag still reach their objects.
                _wentUp |= _isDown;
                _touched = nullptr;
                ReleasePointer();
                break;
            case Kind::Wheel:
                _wheel += event.delta.y;
                Send(_touched.get(), EventKind::Scroll, Data());
                break;
            case Kind::KeyDown: PressKey(event.key, event.isShift); break;
            case Kind::Typed:
                _typed += event.text;
                if (_selected)
                    for (KeyReceiver* receiver : _selected->GetComponents<KeyReceiver>()) receiver->OnTyped(event.text);
                break;
            default: break;
        }
    }
    // Things move under a pointer that rests.
    if (!hasMoved && !(_position == Nowhere)) MovePointer(_position);
    if (_selected && !_selected->activeInHierarchy()) Select(nullptr);
    if (_selected) Tell(*_selected, EventKind::UpdateSelected, std::make_shared<InputEventData>());
}

}  // namespace engine
