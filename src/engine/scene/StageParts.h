#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/scene/RoutineRunner.h"
#include "engine/scene/Stage.h"

namespace engine {

/// What a stage keeps for the objects on it.
struct Stage::Parts {
    /// A component with the further hooks that it has.
    struct Hooks {
        Component* component;
        FrameHook* frame;
        AnimationHook* animation;
        LateFrameHook* late;
        FixedStepHook* fixed;
        ApplicationHook* application;
    };

    struct Action {
        std::function<void()> run;
        bool isEnded = false;
    };

    struct Loading {
        std::shared_ptr<SceneLoading> progress;
        std::unique_ptr<Scene> scene;
        SceneLoadMode mode;
    };

    void AddHooks(Component& component);
    void Start();
    template <class THook>
    void Run(THook* Hooks::*hook, const char* name, const std::function<void(THook&)>& call);
    void DropDestroyed();
    static Subscription Cancel(const std::shared_ptr<Action>& action);

    std::vector<std::unique_ptr<Scene>> scenes;
    Scene* activeScene = nullptr;
    std::unique_ptr<Scene> keptObjects;
    std::vector<Loading> loadings;
    std::vector<std::string> unloadings;

    std::vector<Component*> notStarted;
    std::vector<Hooks> hooks;
    RoutineRunner routines;
    Tweens tweens;
    double fixedTime = 0;

    std::multimap<double, std::shared_ptr<Action>> timers;
    std::vector<std::shared_ptr<Action>> everyFrame;

    std::vector<Ref<SceneObject>> doomedObjects;
    std::vector<Ref<Component>> doomedComponents;
    /// Destroyed in this frame: their own code may still be running, so their memory stays until its end.
    std::vector<std::unique_ptr<SceneObject>> destroyedObjects;
    std::vector<std::unique_ptr<Component>> destroyedComponents;
};

}  // namespace engine
