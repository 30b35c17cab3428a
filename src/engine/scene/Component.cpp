/*
 * Turns three conditions, a live object, the component's own switch and not being destroyed, into
 * hook calls. Whatever changes one of them calls Update, which compares the wanted state with the
 * running one and calls hooks only for a difference.
 */
#include "engine/scene/Component.h"

#include "engine/scene/Guarded.h"
#include "engine/scene/RoutineRunner.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/StageParts.h"

namespace engine {

Transform& Component::transform() const { return _object->transform(); }

void Component::enabled(bool value) {
    _isEnabled = value;
    Update();
}

void Component::Update() {
    if (_object->_isLive && !_isCreated && !_isDestroyed) {
        // Set before the hook, so that a hook which switches enabled and re-enters Update doesn't
        // cause a second OnCreated.
        _isCreated = true;
        Guarded(*this, "OnCreated", [&] { OnCreated(); });
    }
    // Worked out after OnCreated, which may have switched the component off; OnEnabled is then
    // left out.
    const bool shouldRun = _object->_isLive && _isEnabled && !_isDestroyed;
    if (shouldRun == _isRunning) return;
    _isRunning = shouldRun;
    if (_isRunning) {
        Stage::current()._parts->AddHooks(*this);
        Guarded(*this, "OnEnabled", [&] { OnEnabled(); });
    } else {
        Guarded(*this, "OnDisabled", [&] { OnDisabled(); });
        StopRoutines();
    }
}

int Component::StartRoutine(Routine routine) {
    if (!_object->_isLive || !_isEnabled || _isDestroyed) {
        LogError("A routine can't start on " + _object->path() + ": it isn't active.");
        return 0;
    }
    return Stage::current()._parts->routines.Start(*this, std::move(routine));
}

void Component::StopRoutine(int routine) { Stage::current()._parts->routines.Stop(routine); }

void Component::StopRoutines() { Stage::current()._parts->routines.StopAll(*this); }

void Component::Destroy() { Stage::current()._parts->doomedComponents.emplace_back(*this); }

void Component::EndExistence() {
    // With this flag set, Update can only switch off. OnDestroyed follows OnDisabled, and is
    // skipped if OnCreated never ran.
    _isDestroyed = true;
    Update();
    if (_isCreated) Guarded(*this, "OnDestroyed", [&] { OnDestroyed(); });
    EndLife();
}

}  // namespace engine
