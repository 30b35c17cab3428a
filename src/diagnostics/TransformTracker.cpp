/*
 * Moves an object onto another one that carries a matching tag, and can take over its size as
 * well. Enabling, a changed world rectangle, a tag that leaves the screen and the tag's own
 * notification all lead to RecalculatePosition. It asks TrackedObject for the target, which
 * searches the scene only when the cached tag no longer fits. The cached tag, its last visibility
 * and the last rectangle are the state that later frames are compared with.
 */
#include "diagnostics/TransformTracker.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Screen.h"
#include "util/Logger.h"

namespace game {

const engine::ComponentClass TransformTrackingTag::type =
    engine::Describe<TransformTrackingTag>("TransformTrackingTag", {{"tag", &TransformTrackingTag::Tag}});

const engine::ComponentClass TransformTracker::type =
    engine::Describe<TransformTracker>("TransformTracker", {{"tag", &TransformTracker::SearchingTag},
                                                            {"bias", &TransformTracker::_bias},
                                                            {"takes-width", &TransformTracker::_getTrackerWidth},
                                                            {"takes-height", &TransformTracker::_getTrackerHeight},
                                                            {"width-bias", &TransformTracker::_widthBias},
                                                            {"height-bias", &TransformTracker::_heightBias},
                                                            {"is-manual", &TransformTracker::_manualRecalculation},
                                                            {"needs-active", &TransformTracker::_needsActive}});

void TransformTracker::OnEnabled() {
    _seenWorld = engine::Screen::current().world();
    // Dropping the cached tag makes the next TrackedObject search the scene again.
    _trackerTag = nullptr;
    if (!_manualRecalculation) RecalculatePosition();
}

static bool IsOnScreen(const TransformTrackingTag* tag) { return tag && tag->object().activeInHierarchy(); }

void TransformTracker::OnLateFrame() {
    const engine::Rectangle world = engine::Screen::current().world();
    // Only the change from on screen to off screen counts. TrackedObject lowers _wasTagOnScreen
    // when it finds no visible tag, so a missing one doesn't cause a search in every frame.
    const bool isPlaceGone = _wasTagOnScreen && !IsOnScreen(_trackerTag.get());
    if (_manualRecalculation || (world == _seenWorld && !isPlaceGone)) return;
    _seenWorld = world;
    RecalculatePosition();
}

engine::SceneObject* TransformTracker::TrackedObject() {
    if (!_trackerTag || _trackerTag->Tag != SearchingTag || !IsOnScreen(_trackerTag.get())) UpdateTrackedObject();
    _wasTagOnScreen = IsOnScreen(_trackerTag.get());
    return _trackerTag ? &_trackerTag->object() : nullptr;
}

/// Several may have the tag: the one in front on the screen counts.
void TransformTracker::UpdateTrackedObject() {
    static const Logger logger(typeid(TransformTracker));
    _trackerTag = nullptr;
    // A hidden tag only fills an empty place, a visible one replaces whatever was picked before:
    // of hidden A, visible B, hidden C and visible D, D remains.
    for (engine::SceneObject* root : engine::Stage::current().activeScene().roots())
        for (TransformTrackingTag* tag : root->GetComponentsInChildren<TransformTrackingTag>(true))
            if (tag->Tag == SearchingTag && (!_trackerTag || IsOnScreen(tag))) _trackerTag = tag;
    if (_trackerTag)
        _tagUpdates = _trackerTag->TagPositionUpdated([this](engine::Unit) { RecalculatePosition(); });
    else
        logger.Warning("TransformTracker: cannot find object for tracking tag {0}", SearchingTag);
}

void TransformTracker::RecalculatePosition() {
    engine::SceneObject* tracked = TrackedObject();
    // With _needsActive a hidden target leaves position and size as they were; without it, a
    // hidden target is followed too.
    if (!tracked || (_needsActive && !tracked->activeInHierarchy())) return;
    engine::Transform& own = transform();
    own.position(tracked->transform().position() + _bias);
    own.localPosition(own.localPosition().xy());

    const engine::Vector2 size = tracked->transform().worldRectangle().size();
    const engine::Vector3 scale = own.worldScale();
    // Size and bias are in world units, so dividing by the own scale makes them local: 200 wide, a
    // bias of 20 and a scale of 2 give 110.
    if (_getTrackerWidth) own.width((size.x + _widthBias) / scale.x);
    if (_getTrackerHeight) own.height((size.y + _heightBias) / scale.y);
}

}  // namespace game
