#pragma once

#include <memory>
#include <string>

#include "engine/assets/Assets.h"
#include "engine/rx/Observable.h"
#include "engine/scene/Scene.h"
#include "util/BatteryStatus.h"
#include "util/NetworkReachability.h"

namespace engine {
class FrameLoop;
class Preferences;
}  // namespace engine

/// What systems need of the engine. They find it in the DI context: `contexts.dI().screen()->fullScreen(true)`. The
/// clock, files and codecs they use directly.
namespace game {

class Contexts;

class IApplicationService {
public:
    virtual NetworkReachability GetNetworkState() = 0;
    virtual void OpenUrl(const std::string& url) = 0;
    /// Calls a function of the page that the game runs in, with its arguments as JSON. False without such a page.
    virtual bool ExternalCall(const std::string& functionName, const std::string& arguments = "") = 0;
    /// The folder for what must be kept.
    virtual const std::string& dataPath() const = 0;
    /// What draws the game; empty without a window.
    virtual std::string graphicsName() const = 0;
    virtual void framesPerSecond(int value) = 0;
    virtual void Quit() = 0;
};

class IBatteryService {
public:
    virtual BatteryStatus status() const = 0;
    virtual float level() const = 0;
};

class IEventSystemService {
public:
    /// Null when nothing is selected.
    virtual engine::SceneObject* selectedObject() const = 0;
};

/// The pointer in this frame, with its position in pixels.
class IInputService {
public:
    virtual bool isLeftMouseButtonDown() const = 0;
    virtual bool isLeftMouseButtonUp() const = 0;
    virtual bool isMouseScrolling() const = 0;
    virtual engine::Vector2 mousePosition() const = 0;
};

/// What the device remembers between runs.
class IPlayerPrefsService {
public:
    virtual bool HasKey(const std::string& key) const = 0;
    virtual void SetString(const std::string& key, const std::string& value) = 0;
    virtual std::string GetString(const std::string& key, const std::string& defaultValue = "") const = 0;
    virtual void SetInt(const std::string& key, int value) = 0;
    virtual int GetInt(const std::string& key, int defaultValue = 0) const = 0;
    virtual void DeleteKey(const std::string& key) = 0;
    virtual void Save() = 0;
};

class IResourcesLoader {
public:
    /// A picture that comes with the game; null when there is none of that name.
    virtual engine::SpritePtr Load(const std::string& assetName) const = 0;
};

/// Each stream tells that very scene, once.
class ISceneManager {
public:
    using SceneRef = engine::Ref<engine::Scene>;

    virtual engine::Observable<SceneRef> LoadSceneAsync(const std::string& sceneName, engine::SceneLoadMode mode) = 0;
    virtual engine::Observable<SceneRef> UnloadSceneAsync(const SceneRef& scene) = 0;
};

class IScreenService {
public:
    /// In pixels.
    virtual engine::Rectangle screenRect() const = 0;
    virtual bool fullScreen() const = 0;
    virtual void fullScreen(bool value) = 0;
};

/// Puts these services into the contexts, and lives as long as they are used.
class EngineServices {
public:
    /// Tests may do without a loop.
    EngineServices(Contexts& contexts, engine::Preferences& preferences, engine::FrameLoop* loop, std::string dataPath);
    ~EngineServices();

private:
    struct Services;

    std::unique_ptr<Services> _services;
};

}  // namespace game
