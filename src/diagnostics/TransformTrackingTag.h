#pragma once

#include "engine/rx/Observable.h"
#include "engine/scene/Component.h"
#include "util/TransformTag.h"

namespace game {

/// Marks an object that a TransformTracker can find.
class TransformTrackingTag final : public engine::Component {
public:
    static const engine::ComponentClass type;

    TransformTag Tag = TransformTag::None;

    /// Whoever moves the object calls this, so that its trackers follow.
    void ForceUpdatePosition() const { TagPositionUpdated.Next({}); }
    engine::Subject<engine::Unit> TagPositionUpdated;
};

}  // namespace game
