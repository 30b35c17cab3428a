/*
 * Carries the game through each frame in the order BeginFrame, RunHooks, RunAnimators,
 * RunLateHooks, EndFrame, all working on the lists in Parts. Loads, unloads and doomed objects are
 * only noted when asked for: OpenScenes brings scenes in as a frame begins, and EndFrame unloads
 * and destroys. The lists hold raw pointers to components, so memory is freed only in
 * DropDestroyed, which runs at the two ends of a frame and in the destructor.
 */
#include "engine/scene/Stage.h"

#include <algorithm>
#include <stdexcept>

#include "engine/scene/Guarded.h"
#include "engine/scene/StageParts.h"
#include "engine/scene/ViewBuilder.h"

namespace engine {

constexpr double FixedStep = .02;
constexpr float Loaded = .9f;

static Stage* running = nullptr;

Stage& Stage::current() {
    if (!running) throw std::logic_error("There is no stage.");
    return *running;
}

// Registers itself before the first Scene is made, so code that runs from there can already ask
// for current(). When a second stage throws here, its destructor never runs and the first stays
// registered.
Stage::Stage(Clock clock) : _clock(clock), _parts(new Parts) {
    if (running) throw std::logic_error("There is a stage already.");
    running = this;
    _parts->keptObjects = std::make_unique<Scene>("");
    _parts->keptObjects->Activate();
    _parts->activeScene = _parts->scenes.emplace_back(new Scene("")).get();
    _parts->activeScene->Activate();
}

Stage::~Stage() {
    for (const auto& scene : _parts->scenes) scene->Clear();
    _parts->keptObjects->Clear();
    _parts->DropDestroyed();
    _parts.reset();
    running = nullptr;
}

// May be called again for the same component. A second entry in notStarted does no harm, as Start
// skips whoever has started by then; _isHooked prevents a second entry in hooks, which would run
// its hooks twice.
void Stage::Parts::AddHooks(Component& component) {
    if (!component._isStarted) notStarted.push_back(&component);
    if (component._isHooked) return;
    const Hooks found{&component,
                      dynamic_cast<FrameHook*>(&component),
                      dynamic_cast<AnimationHook*>(&component),
                      dynamic_cast<LateFrameHook*>(&component),
                      dynamic_cast<FixedStepHook*>(&component),
                      dynamic_cast<ApplicationHook*>(&component)};
    if (!found.frame && !found.animation && !found.late && !found.fixed && !found.application) return;
    hooks.push_back(found);
    component._isHooked = true;
}

template <class THook>
void Stage::Parts::Run(THook* Hooks::*hook, const char* name, const std::function<void(THook&)>& call) {
    // Those who come while it runs have their turn in the next frame.
    for (std::size_t i = 0, count = hooks.size(); i < count; ++i) {
        // A copy, because a hook may add components, and a reference into the growing vector would
        // dangle.
        const Hooks entry = hooks[i];
        if (entry.*hook && entry.component->_isRunning && entry.component->_isStarted)
            Guarded(*entry.component, name, [&] { call(*(entry.*hook)); });
    }
}

void Stage::Parts::Start() {
    // The size is read anew each time, so components added by an OnStarted start in the same pass.
    // Those that aren't running leave the list unstarted and need another AddHooks.
    for (std::size_t i = 0; i < notStarted.size(); ++i) {
        Component& component = *notStarted[i];
        if (!component._isRunning || component._isStarted) continue;
        component._isStarted = true;
        Guarded(component, "OnStarted", [&] { component.OnStarted(); });
    }
    notStarted.clear();
}

static void RunLogged(const std::function<void()>& action, const char* place) {
    try {
        action();
    } catch (...) {
        LogException(place);
    }
}

void Stage::BeginFrame() {
    _clock.NextFrame();
    OpenScenes();
    // What belonged to the scenes before them must not hear of its timers any more.
    _parts->DropDestroyed();
    TellLinesOfOtherThreads();

    auto& timers = _parts->timers;
    std::vector<std::shared_ptr<Parts::Action>> due;
    // All due timers leave the map before the first one runs, so a timer set by another waits for
    // a later frame and can't keep this loop going. Equal times keep the order in which they were
    // added.
    while (!timers.empty() && _clock.isPast(timers.begin()->first))
        due.push_back(std::move(timers.extract(timers.begin()).mapped()));
    // isEnded is read only now, as an earlier timer may have cancelled a later one.
    for (const auto& timer : due)
        if (!timer->isEnded) RunLogged(timer->run, "a timer");

    // A copy, since an action may call EveryFrame and make the list grow under the loop.
    const auto actions = _parts->everyFrame;
    for (const auto& action : actions)
        if (!action->isEnded) RunLogged(action->run, "an action of every frame");
    std::erase_if(_parts->everyFrame, [](const auto& action) { return action->isEnded; });
}

void Stage::RunHooks() {
    _parts->Start();
    _parts->Run<FrameHook>(&Parts::Hooks::frame, "OnFrame", [](FrameHook& hook) { hook.OnFrame(); });
    // Whole steps are taken from the time saved up and the rest is kept: from 0, a frame of .05 s
    // gives two steps and leaves .01; another of .015 makes .025, which is one step with .005
    // left.
    for (_parts->fixedTime += _clock.deltaTime(); _parts->fixedTime >= FixedStep; _parts->fixedTime -= FixedStep)
        _parts->Run<FixedStepHook>(&Parts::Hooks::fixed, "OnFixedStep",
                                   [](FixedStepHook& hook) { hook.OnFixedStep(); });
    _parts->routines.Run(false);
}

void Stage::RunAnimators() {
    _parts->Run<AnimationHook>(&Parts::Hooks::animation, "OnAnimate", [](AnimationHook& hook) { hook.OnAnimate(); });
    _parts->tweens.Run(_clock.deltaTime());
}

void Stage::RunLateHooks() {
    _parts->Run<LateFrameHook>(&Parts::Hooks::late, "OnLateFrame", [](LateFrameHook& hook) { hook.OnLateFrame(); });
    _parts->routines.Run(true);
}

void Stage::EndFrame() {
    // Each list is swapped for an empty one first, so whatever is doomed by code that runs here
    // waits for the next EndFrame. A Ref may be empty by its turn if its target is already gone.
    for (const auto& object : std::exchange(_parts->doomedObjects, {}))
        if (object) object->DestroyNow();
    for (const auto& component : std::exchange(_parts->doomedComponents, {}))
        if (component) component->object().Remove(*component);
    for (const std::string& name : std::exchange(_parts->unloadings, {})) Unload(name);
    _parts->DropDestroyed();
}

void Stage::Unload(const std::string& name) {
    auto& scenes = _parts->scenes;
    const auto found = std::ranges::find(scenes, name, &Scene::name);
    if (found == scenes.end()) return LogWarning("Scene '" + name + "' can't be unloaded: it isn't loaded.");
    // Taken off the list before Clear, so code that runs from there no longer finds it in
    // scenes(). It lives until this method returns, after the listeners have been told.
    const std::unique_ptr<Scene> scene = std::move(*found);
    scenes.erase(found);
    scene->Clear();
    sceneUnloaded.Next(*scene);
}

void Stage::OpenScenes() {
    std::vector<Parts::Loading> waiting;
    for (Parts::Loading& loading : std::exchange(_parts->loadings, {})) {
        SceneLoading& progress = *loading.progress;
        if (!progress.allowActivation) {
            progress.progress = Loaded;
            waiting.push_back(std::move(loading));
            continue;
        }
        // Each round removes the front scene, as Unload takes the first of that name. What Keep
        // has moved is outside this list and stays.
        if (loading.mode == SceneLoadMode::Single)
            while (!_parts->scenes.empty()) Unload(_parts->scenes.front()->name());
        Scene& scene = *_parts->scenes.emplace_back(std::move(loading.scene));
        if (loading.mode == SceneLoadMode::Single) _parts->activeScene = &scene;
        sceneBuilt.Next(scene);
        scene.Activate();
        // Filled in before sceneLoaded is told, so its listeners already see the finished result.
        progress.progress = 1;
        progress.isDone = true;
        progress.scene = scene;
        sceneLoaded.Next(scene);
    }
    std::ranges::move(waiting, std::back_inserter(_parts->loadings));
}

// Tries again with a copy of the tree that lacks the failed widgets, each time in a new Scene.
// When there is no such copy, the mistake is in the scene's own file and the error goes on to the
// caller.
static std::unique_ptr<Scene> BuildScene(const std::string& name, const std::shared_ptr<const ViewNode>& view) {
    auto scene = std::make_unique<Scene>(name);
    ViewBuilder builder(*scene);
    builder.Build(view, nullptr);
    try {
        builder.Finish();
        return scene;
    } catch (const ViewError& error) {
        const auto rest = builder.WithoutDamagedWidgets(view);
        if (!rest) throw;
        LogError(std::string("A part of the scene is left out. ") + error.what());
        return BuildScene(name, rest);
    }
}

std::shared_ptr<SceneLoading> Stage::LoadScene(const std::string& name, SceneLoadMode mode) {
    const auto view = ReadView("views/scenes/" + name + ".xml");
    if (view->tag != "Scene") view->Fail("A scene begins with <Scene>");
    const auto progress = std::make_shared<SceneLoading>();
    // The objects are built during this call, so a ViewError reaches the caller and nothing is
    // queued; only activation waits for OpenScenes.
    _parts->loadings.push_back({progress, BuildScene(name, view), mode});
    return progress;
}

void Stage::UnloadScene(const std::string& name) { _parts->unloadings.push_back(name); }

void Stage::Keep(SceneObject& object) {
    // Makes it a root, so that siblingIndex is its place in _roots.
    object.parent(nullptr, true);
    Scene& kept = *_parts->keptObjects;
    // Also keeps the push below from growing the very vector that place points into.
    if (object.scene() == &kept) return;
    auto& roots = object.scene()->_roots;
    const auto place = roots.begin() + object.siblingIndex();
    kept._roots.push_back(std::move(*place));
    roots.erase(place);
    object.MoveTo(kept);
}

// The pointers go first, as the checks read _isDestroyed from memory that the last two lines free.
// Must not be called while Run or Start walks these lists.
void Stage::Parts::DropDestroyed() {
    std::erase_if(notStarted, [](const Component* component) { return component->_isDestroyed; });
    std::erase_if(hooks, [](const Hooks& entry) { return entry.component->_isDestroyed; });
    std::exchange(destroyedObjects, {}).clear();
    std::exchange(destroyedComponents, {}).clear();
}

void Stage::Pause(bool paused) {
    _parts->Run<ApplicationHook>(&Parts::Hooks::application, "OnApplicationPause",
                                 [=](ApplicationHook& hook) { hook.OnApplicationPause(paused); });
}

void Stage::Focus(bool focused) {
    _parts->Run<ApplicationHook>(&Parts::Hooks::application, "OnApplicationFocus",
                                 [=](ApplicationHook& hook) { hook.OnApplicationFocus(focused); });
}

void Stage::Quit() {
    _parts->Run<ApplicationHook>(&Parts::Hooks::application, "OnApplicationQuit",
                                 [](ApplicationHook& hook) { hook.OnApplicationQuit(); });
}

// Holds the action weakly, so a subscription doesn't keep its closure alive. Cancelling only sets
// the mark; BeginFrame later skips the action and drops it.
Subscription Stage::Parts::Cancel(const std::shared_ptr<Action>& action) {
    return Subscription([weak = std::weak_ptr(action)] {
        if (const auto action = weak.lock()) action->isEnded = true;
    });
}

Subscription Stage::After(double seconds, std::function<void()> action) {
    const auto timer = std::make_shared<Parts::Action>(Parts::Action{std::move(action)});
    // Negative delays count as 0: at time 12, -3 gives 12 and 1.5 gives 13.5.
    _parts->timers.emplace(_clock.time() + std::max(seconds, 0.), timer);
    return Parts::Cancel(timer);
}

Subscription Stage::EveryFrame(std::function<void()> action) {
    return Parts::Cancel(_parts->everyFrame.emplace_back(new Parts::Action{std::move(action)}));
}

Tweens& Stage::tweens() { return _parts->tweens; }

Scene& Stage::activeScene() { return *_parts->activeScene; }

std::vector<Ref<Scene>> Stage::scenes() const {
    std::vector<Ref<Scene>> list;
    for (const auto& scene : _parts->scenes) list.emplace_back(*scene);
    return list;
}

// Kept objects come first, so Find prefers them to those of the same name in a scene.
std::vector<SceneObject*> Stage::roots() const {
    std::vector<SceneObject*> all = _parts->keptObjects->roots();
    for (const auto& scene : _parts->scenes)
        for (SceneObject* root : scene->roots()) all.push_back(root);
    return all;
}

SceneObject* Stage::Find(std::string_view name) const {
    for (SceneObject* root : roots()) {
        if (root->name() == name) return root;
        if (SceneObject* found = root->Find(name)) return found;
    }
    return nullptr;
}

}  // namespace engine
