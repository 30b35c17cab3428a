#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/ui/EventReceiver.h"

namespace engine {

class ScrollView;

/// Shows which part of a scroll view's content is in sight, and moves it. Its parts are there only when there is more.
class ScrollBar final : public Component, public LateFrameHook, public EventReceiver {
public:
    static const ComponentClass type;

    void OnLateFrame() override;
    bool Receives(EventKind kind) const override;
    void OnEvent(EventKind kind, const EventData& data) override;

private:
    Ref<ScrollView> _scroll;
    Ref<Transform> _thumb;
    bool _isHorizontal = false;
};

}  // namespace engine
