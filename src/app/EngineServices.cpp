/*
 * Wraps the engine's devices, windows, scenes and preferences in the interfaces that systems know,
 * and publishes them through the contexts. The wrappers mostly forward to the engine's current
 * objects and hold little state of their own. EngineServices owns them all in one block on the
 * heap, while the contexts receive plain pointers into it. Systems must therefore not use these
 * services once EngineServices is gone.
 */
#include "app/EngineServices.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/DeviceInfo.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "engine/FrameLoop.h"
#include "engine/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/HostPage.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Sprite.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Screen.h"

namespace game {
namespace {

// The loop may be null: then there is no graphics name, and setting the frame rate or quitting
// does nothing.
class ApplicationWrapper final : public IApplicationService {
public:
    ApplicationWrapper(Contexts& contexts, engine::FrameLoop* loop, std::string dataPath)
        : _contexts(contexts), _loop(loop), _dataPath(std::move(dataPath)) {}

    // The connection counts as lost in two cases: the network status is NoDnsConnection, or there
    // is a config but neither of the two connection flags is set. Before the config arrives those
    // flags prove nothing and are ignored. Otherwise the answer only tells a mobile network from
    // any other.
    NetworkReachability GetNetworkState() override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        GameInfoContext& gameInfo = _contexts.gameInfo();
        // The status is that of the start.
        const bool isLost =
            (gameFlow.hasNetworkStatus() && gameFlow.networkStatus().Status == InternetStatus::NoDnsConnection) ||
            (gameInfo.hasConfig() && !gameInfo.isSrApiConnect() && !gameInfo.isApiConnectionEstablished());
        if (isLost) return NetworkReachability::NotReachable;
        return engine::IsOnMobileNetwork() ? NetworkReachability::ReachableViaCarrierDataNetwork
                                           : NetworkReachability::ReachableViaLocalAreaNetwork;
    }
    /// Servers and links say what: only the browser opens, a letter, or the game of our partner.
    void OpenUrl(const std::string& url) override {
        for (const char* start : {"https://", "http://", "mailto:", "partnerapp://"})
            if (url.starts_with(start)) return engine::OpenUrl(url);
        engine::LogWarning("This address isn't opened: " + url);
    }
    bool ExternalCall(const std::string& functionName, const std::string& arguments) override {
        return engine::CallPage(functionName, arguments);
    }
    const std::string& dataPath() const override { return _dataPath; }
    std::string graphicsName() const override {
        // Asked anew at each call, since the loop may have no window.
        return _loop && _loop->window() ? _loop->window()->graphicsName() : "";
    }
    void framesPerSecond(int value) override {
        if (_loop) _loop->framesPerSecond = value;
    }
    void Quit() override {
        if (_loop) _loop->Stop();
    }

private:
    Contexts& _contexts;
    engine::FrameLoop* _loop;
    const std::string _dataPath;
};

class BatteryWrapper final : public IBatteryService {
public:
    // Converted by number, so BatteryStatus must number its values as the engine does. Status and
    // level each take their own reading.
    BatteryStatus status() const override { return static_cast<BatteryStatus>(engine::Battery::Read().status); }
    float level() const override { return engine::Battery::Read().level; }
};

class EventSystemWrapper final : public IEventSystemService {
public:
    engine::SceneObject* selectedObject() const override { return engine::EventSystem::current().selected(); }
};

// Each answer comes from the event system that is current at the time of the call, so nothing is
// remembered between frames.
class InputWrapper final : public IInputService {
public:
    bool isLeftMouseButtonDown() const override { return engine::EventSystem::current().wentDown(); }
    bool isLeftMouseButtonUp() const override { return engine::EventSystem::current().wentUp(); }
    bool isMouseScrolling() const override { return engine::EventSystem::current().wheel() != 0; }
    engine::Vector2 mousePosition() const override { return engine::EventSystem::current().position(); }
};

class PlayerPrefsWrapper final : public IPlayerPrefsService {
public:
    explicit PlayerPrefsWrapper(engine::Preferences& preferences) : _preferences(preferences) {}

    bool HasKey(const std::string& key) const override { return _preferences.HasKey(key); }
    // Saving is a separate step here: callers who need the value written at a certain moment call
    // Save themselves.
    void SetString(const std::string& key, const std::string& value) override { _preferences.SetString(key, value); }
    std::string GetString(const std::string& key, const std::string& defaultValue) const override {
        return _preferences.GetString(key, defaultValue);
    }
    void SetInt(const std::string& key, int value) override { _preferences.SetInt(key, value); }
    int GetInt(const std::string& key, int defaultValue) const override {
        return _preferences.GetInt(key, defaultValue);
    }
    void DeleteKey(const std::string& key) override { _preferences.DeleteKey(key); }
    void Save() override { _preferences.Save(); }

private:
    engine::Preferences& _preferences;
};

class ResourcesWrapper final : public IResourcesLoader {
public:
    engine::SpritePtr Load(const std::string& assetName) const override { return engine::Sprite::Find(assetName); }
};

class SceneManagerWrapper final : public ISceneManager {
public:
    engine::Observable<SceneRef> LoadSceneAsync(const std::string& sceneName, engine::SceneLoadMode mode) override {
        engine::Stage& stage = engine::Stage::current();
        // The load is requested right here, not when somebody subscribes to the stream.
        const auto loading = stage.LoadScene(sceneName, mode);
        // Compares the scene object rather than its name, so another load of a scene with the same
        // name doesn't answer this caller. The lambda holds its own copy of loading because it
        // runs after this method has returned.
        return stage.sceneLoaded.observable().First(
            [loading](const SceneRef& loaded) { return loaded == loading->scene; });
    }
    engine::Observable<SceneRef> UnloadSceneAsync(const SceneRef& scene) override {
        engine::Stage& stage = engine::Stage::current();
        // A null scene has no name to give, so the stage is asked for nothing.
        if (scene) stage.UnloadScene(scene->name());
        return stage.sceneUnloaded.observable().First([scene](const SceneRef& unloaded) { return unloaded == scene; });
    }
};

class ScreenWrapper final : public IScreenService {
public:
    // The window may be null; the game then counts as not full screen, and requests to change that
    // are ignored.
    explicit ScreenWrapper(engine::Window* window) : _window(window) {}

    engine::Rectangle screenRect() const override {
        const engine::Screen& screen = engine::Screen::current();
        return {0, 0, static_cast<float>(screen.width), static_cast<float>(screen.height)};
    }
    bool fullScreen() const override { return _window && _window->isFullScreen(); }
    void fullScreen(bool value) override {
        if (_window) _window->isFullScreen(value);
    }

private:
    engine::Window* _window;
};

}  // namespace

// Defined here so that the header needs none of the wrappers. The first three members are filled
// by position in the constructor below, so their order must match it; the others need no arguments
// and have initializers of their own.
struct EngineServices::Services {
    ApplicationWrapper application;
    PlayerPrefsWrapper playerPrefs;
    ScreenWrapper screen;
    BatteryWrapper battery{};
    EventSystemWrapper eventSystem{};
    InputWrapper input{};
    ResourcesWrapper resources{};
    SceneManagerWrapper sceneManager{};
};

// The contexts, preferences, loop and window are kept by reference or pointer, not owned, and must
// outlive the services.
EngineServices::EngineServices(Contexts& contexts, engine::Preferences& preferences, engine::FrameLoop* loop,
                               std::string dataPath)
    : _services(new Services{ApplicationWrapper(contexts, loop, std::move(dataPath)), PlayerPrefsWrapper(preferences),
                             ScreenWrapper(loop ? loop->window() : nullptr)}) {
    // The wrappers are complete before their addresses are handed out. Replace also lets a later
    // EngineServices take the place of an earlier one in the same contexts.
    DIContext& dI = contexts.dI();
    dI.ReplaceResourcesHolder(&_services->resources);
    dI.ReplaceScreenHolder(&_services->screen);
    dI.ReplaceInputHolder(&_services->input);
    dI.ReplaceEventSystemHolder(&_services->eventSystem);
    dI.ReplaceApplicationHolder(&_services->application);
    dI.ReplacePlayerPrefsHolder(&_services->playerPrefs);
    dI.ReplaceSceneManagerHolder(&_services->sceneManager);
    // The battery is the exception: it is found in the device info context, not in DI.
    contexts.deviceInfo().ReplaceBattery(&_services->battery);
}

// Must stand after the definition of Services, because unique_ptr can only delete a complete type.
EngineServices::~EngineServices() = default;

}  // namespace game
