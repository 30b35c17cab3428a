#pragma once

#include "diagnostics/TransformTrackingTag.h"
#include "engine/Math.h"

namespace game {

/// Places its object over the one that has the tag, wherever in the scene that is: when it is enabled, when the tagged
/// object says that it has moved, when that has left the screen and another has its tag, and when the window shows more
/// or less; a manual one only when it is told to. An object may have several, for places on different screens: the last
/// that applies counts.
class TransformTracker final : public engine::Component, public engine::LateFrameHook {
public:
    static const engine::ComponentClass type;

    TransformTag SearchingTag = TransformTag::None;

    /// Null when nothing in the scene has the tag.
    engine::SceneObject* TrackedObject();
    void RecalculatePosition();

private:
    void OnEnabled() override;
    void OnLateFrame() override;

    void UpdateTrackedObject();

    engine::Vector2 _bias;
    bool _getTrackerWidth = false, _getTrackerHeight = false;
    float _widthBias = 0, _heightBias = 0;
    bool _manualRecalculation = false;
    /// Applies only while the tagged object is on the screen.
    bool _needsActive = false;

    engine::Ref<TransformTrackingTag> _trackerTag;
    bool _wasTagOnScreen = false;
    engine::Subscription _tagUpdates;
    engine::Rectangle _seenWorld;
};

}  // namespace game
