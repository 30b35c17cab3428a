#pragma once

#include "engine/rx/Observable.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/EventReceiver.h"

namespace engine {

class ScrollView;

/// Lets a row rest only where one of its children stands at the mark, or at the row's ends. Drags look ahead by their
/// speed, the wheel and two buttons go child by child. It stands on the scroll view's object.
class ScrollSnap final : public Component, public FrameHook, public EventReceiver {
public:
    static const ComponentClass type;

    /// The child at the mark, or on its way there. Those that are off or out of the layout don't count.
    int index() const { return _index; }
    void GlideTo(int index);
    void PlaceAt(int index);
    void Left() { Step(-1); }
    void Right() { Step(1); }

    /// Told whenever the row sets out for a child, or has been placed there.
    Subject<int> chosen;
    /// Children that the row passes over.
    std::function<bool(int index)> isGap = [](int) { return false; };
    bool hasButtons = true;
    /// After a drag the row goes back to its child, and it takes no steps.
    std::function<bool()> isLocked = [] { return false; };
    /// The player has a finger on the row: nothing else should move it.
    bool isHeld() const { return _isHeld; }

    void OnFrame() override;
    bool Receives(EventKind kind) const override;
    void OnEvent(EventKind kind, const EventData& data) override;

private:
    void OnCreated() override;
    void OnDisabled() override;

    /// Where the row stands when that child is at the mark.
    float PointOf(int index) const;
    int ClosestTo(float point) const;
    /// The next child in that direction for which the row has to move; -1 beyond the last.
    int NextFrom(int index, int direction) const;
    void Step(int direction);
    void Choose(int index);
    void Wheel(Vector2 notches);
    void UpdateButtons();

    /// Where the children stop, from 0 at the left end of the view to 1 at the right one, and what of them.
    float _mark = 0;
    /// Seconds of its present speed by which a drag is taken further.
    float _lookAhead = .25f;
    float _wheelDelay = .1f;
    Ref<SceneObject> _left, _right;

    Ref<ScrollView> _scroll;
    int _index = 0;
    /// In units a second.
    float _speed = 0;
    /// Notches that haven't moved the row yet.
    float _wheel = 0;
    bool _isGliding = false, _isHeld = false;
    Subscription _wheelEnd;
};

}  // namespace engine
