#pragma once

#include "engine/rx/Observable.h"
#include "engine/ui/CanvasPart.h"
#include "engine/ui/EventReceiver.h"

namespace engine {

/// Shows a part of its content, which the player moves by dragging or with the wheel.
class ScrollView : public CanvasPart, public EventReceiver, public LateFrameHook {
public:
    static const ComponentClass type;

    bool isHorizontal = false, isVertical = true;
    /// Goes on by itself when it is let go.
    bool hasInertia = true;

    Transform* content() const { return _content.get(); }
    /// In pixels of the screen a second.
    Vector2 velocity;

    /// (0, 0) shows the left bottom corner of the content, (1, 1) the right top one.
    Vector2 normalizedPosition() const;
    void normalizedPosition(Vector2 position);
    /// Told whenever the content has moved.
    Subject<Vector2> changed;
    /// How much of the content fits into the view, each way: 1 is all of it.
    Vector2 visibleShare() const;
    /// How far the content, once it has gone that way, would have to move on to fill the view again.
    Vector2 Excess(Vector2 way = {}) const;

    bool Receives(EventKind kind) const override;
    void OnEvent(EventKind kind, const EventData& data) override;
    void OnLateFrame() override;
    void SurroundChildren(Surroundings& surroundings) const override;
    /// The gaps between the rows can be dragged too.
    bool Covers(Vector2 point) const override;

protected:
    void OnDisabled() override;

private:
    Rectangle ContentArea() const;
    void Move(Vector2 way);

    Ref<Transform> _content;
    /// The size of its parts, of which the first and the last can rest in the middle too.
    Vector2 _part;
    /// Where content that is smaller than the view stands in it.
    Vector2 _align{0, 1};
    bool _isDragged = false;
    Vector2 _contentSize, _dragged, _told{-1, -1};
    float _wheelStep = 120;
};

}  // namespace engine
