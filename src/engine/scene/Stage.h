#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Clock.h"
#include "engine/rx/Observable.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"

namespace engine {

class Tweens;

/// A scene on its way: progress stops at 0.9 until activation is allowed.
struct SceneLoading {
    float progress = 0;
    bool allowActivation = true;
    bool isDone = false;
    Ref<Scene> scene;
};

/// Everything that lives in the running game: the scenes, their hooks, their routines, the time. There is one at a
/// time.
class Stage {
public:
    /// The running one.
    static Stage& current();

    explicit Stage(Clock clock = Clock());
    ~Stage();

    Clock& clock() { return _clock; }

    Scene& activeScene();
    std::vector<Ref<Scene>> scenes() const;
    /// The scene's objects appear between two frames; a single one takes the place of all others. Throws ViewError when
    /// its file is wrong or missing; a widget with a mistake is only left out.
    std::shared_ptr<SceneLoading> LoadScene(const std::string& name, SceneLoadMode mode);
    /// At the end of this frame.
    void UnloadScene(const std::string& name);
    /// Its objects are there, but nothing of them runs yet: the moment to prepare what they need.
    Subject<Ref<Scene>> sceneBuilt;
    Subject<Ref<Scene>> sceneLoaded, sceneUnloaded;
    /// Stays when scenes change.
    void Keep(SceneObject& object);

    template <class T>
    std::vector<T*> FindAll(bool includeInactive = false) const {
        std::vector<T*> found;
        for (SceneObject* root : roots())
            for (T* match : root->GetComponentsInChildren<T>(includeInactive)) found.push_back(match);
        return found;
    }
    SceneObject* Find(std::string_view name) const;

    /// The parts of a frame, in this order; platform events, network answers and widget callbacks come before them,
    /// drawing after them.
    void BeginFrame();    ///< time moves on; new scenes; timers and streams
    void RunHooks();      ///< started, every frame, fixed steps, routines
    void RunAnimators();  ///< animators and tweens
    void RunLateHooks();  ///< late hooks, end-of-frame routines
    void EndFrame();      ///< destruction

    void Pause(bool paused);
    void Focus(bool focused);
    void Quit();

    /// Once, after this many seconds of game time; 0 means the next frame. The subscription cancels it.
    Subscription After(double seconds, std::function<void()> action);
    Subscription EveryFrame(std::function<void()> action);
    Tweens& tweens();

private:
    friend class Component;
    friend class SceneObject;

    std::vector<SceneObject*> roots() const;
    void OpenScenes();
    void Unload(const std::string& name);

    struct Parts;

    Clock _clock;
    std::unique_ptr<Parts> _parts;
};

}  // namespace engine
