#pragma once

#include <string>

#include "engine/scene/Ref.h"

namespace engine {

class ComponentClass;
class Routine;
class SceneObject;
class Transform;

/// A piece of behaviour on a scene object. An exception that leaves a hook is logged, and the next frame runs.
class Component : public Referable {
public:
    virtual ~Component() = default;

    SceneObject& object() const { return *_object; }
    Transform& transform() const;
    const ComponentClass& type() const { return *_class; }

    bool enabled() const { return _isEnabled; }
    void enabled(bool value);
    /// Enabled on an object that is active with all its ancestors.
    bool isActiveAndEnabled() const { return _isRunning; }

    /// Runs the routine frame by frame until it ends, is stopped, or this component is disabled. The first step runs at
    /// once. The returned number serves to stop it.
    int StartRoutine(Routine routine);
    void StopRoutine(int routine);
    void StopRoutines();

    /// At the end of this frame.
    void Destroy();

protected:
    /// Once, when its object is first active, with all fields set and all references in the view filled. OnEnabled
    /// follows at once, before the next component's turn.
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    /// Once, before the first frame in which it is enabled.
    virtual void OnStarted() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}

private:
    friend class SceneObject;
    friend class Stage;
    friend class ViewBuilder;

    /// Runs the hooks that bring it to the state that its object and its own switch ask for.
    void Update();
    void EndExistence();

    SceneObject* _object = nullptr;
    const ComponentClass* _class = nullptr;
    bool _isEnabled = true, _isRunning = false, _isCreated = false, _isStarted = false, _isDestroyed = false;
    bool _isHooked = false;
};

/// Further hooks: a component also derives from those it needs.
class FrameHook {
public:
    virtual void OnFrame() = 0;
};

/// With the animators, after the frame hooks.
class AnimationHook {
public:
    virtual void OnAnimate() = 0;
};

/// After the game's systems, before drawing.
class LateFrameHook {
public:
    virtual void OnLateFrame() = 0;
};

/// 50 times a second of game time.
class FixedStepHook {
public:
    virtual void OnFixedStep() = 0;
};

/// The object's own rectangle has changed its size.
class ResizeHook {
public:
    virtual void OnResized() = 0;
};

class ApplicationHook {
public:
    virtual void OnApplicationPause(bool /*paused*/) {}
    virtual void OnApplicationFocus(bool /*focused*/) {}
    virtual void OnApplicationQuit() {}
};

}  // namespace engine
