/*
 * Builds the game around one frame loop: the constructor sets up assets, logs, sound and
 * preferences and hooks the network and the game's systems into the loop, and Start() loads the
 * splash scene. Each scene that the stage builds passes through Prepare(), which looks for a
 * GameStarter and gives it what outlives a scene. From then on the loop runs the systems through
 * that starter.
 */
#include "start/Client.h"

#include "app/BuildSettings.h"
#include "backend/http/RequestManager.h"
#include "contexts/Contexts.h"
#include "contexts/Plugins.h"
#include "diagnostics/PlatformDebugBridge.h"
#include "engine/Log.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/SoundClip.h"
#include "engine/platform/HostPage.h"
#include "engine/render/Sprite.h"
#include "engine/scene/ViewNode.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"
#include "gameflow/SceneName.h"
#include "platform/login/DeviceAssistant.h"
#include "start/AppManagerUtils.h"
#include "util/LogTargets.h"
#include "util/LogUtils.h"

namespace game {

/// Texts name a few pictures in their own way.
static std::map<std::string, std::string> TextPictures() {
    std::map<std::string, std::string> pictures{{"0", "coins/coin"}, {"crown_coin", "coins/coin"}};
    // The number is carried over, so double_cube_8 shows dice/cube-8.
    for (const char* step : {"2", "4", "8", "16", "32", "64"})
        pictures[std::string("double_cube_") + step] = std::string("dice/cube-") + step;
    return pictures;
}

static void FindAssets(const std::string& folder) {
    engine::ReadAssetTextsFrom(engine::AssetTextsOfFolder(folder));
    engine::UseFonts(folder + "/fonts");
    engine::Sprite::AddFolder(folder + "/art");
    engine::UseTextPictures(TextPictures());
    engine::SoundClip::AddFolder(folder + "/sounds");
}

Client::Client(const Settings& settings)
    : loop(settings.loop),
      _settings(settings),
      _appData(ReadAppData(settings.buildFolder + "/assets")),
      _preferences(settings.dataFolder + "/preferences") {
    BuildSettings::CurrentPlatform(settings.platform);
    LogUtils::Start(settings.cacheFolder + "/logs", _appData.AppVersion);
    Logger::Targets() = {std::make_shared<EngineEditorTarget>(LogLevel::Trace, std::vector<std::string>())};
    ecs::SetWarningLog(engine::LogWarning);
    FindAssets(settings.buildFolder + "/assets");
    if (settings.hasSound) engine::AudioMixer::current().Open();

    network.settings = ReadNetworkSettings(_preferences);
    loop.runNetwork = [this] {
        engine::TellPageMessages();
        network.RunFrame();
    };
    loop.waitUntil = [this](auto nextFrame) { network.WaitUntil(nextFrame); };
    loop.runSystems = [this] {
        if (_starter) _starter->Run();
    };
    _scenes = loop.stage().sceneBuilt([this](const engine::Ref<engine::Scene>& scene) { Prepare(*scene); });
    if (settings.isForTesters) PlatformDebugBridge::Instance();
    SavePreferences();
}

/// What lives in the scenes needs all the rest until its end.
Client::~Client() {
    // The starter's services were given references to `_preferences`, `_appUtils` and the loop.
    // Members are destroyed in reverse order, so without this the scenes in the loop would still
    // be there after the first two had gone.
    for (const auto& scene : loop.stage().scenes()) loop.stage().UnloadScene(scene->name());
    loop.stage().EndFrame();
}

void Client::Start(std::string hostUrl) {
    if (hostUrl.empty()) hostUrl = GetUrlForEnvironment(_appData.ApplicationEnvironment);
    // Has to exist before the scene is loaded, because Prepare() uses it for each scene that is
    // built.
    _appUtils = std::make_unique<AppManagerUtils>(Contexts::sharedInstance(), std::move(hostUrl),
                                                  DeviceAssistant::DeviceId(_settings.dataFolder));
    loop.stage().LoadScene(SceneName::Splash, engine::SceneLoadMode::Single);
}

void Client::SavePreferences() {
    _preferences.Save();
    DeviceAssistant::DeviceId(_settings.dataFolder);
    // Each call books the next one a second later, so the single call in the constructor keeps the
    // saving going.
    _nextSave = loop.stage().After(1, [this] { SavePreferences(); });
}

void Client::Prepare(engine::Scene& scene) {
    // A GameStarter resets the contexts when it is destroyed, so the holder is filled anew for
    // each scene.
    Contexts::sharedInstance().plugins().ReplaceAnonymousAnalyticsServiceHolder(&_appUtils->AnonymousAnalytics);
    // Sent now, the answer can arrive while the splash shows; the bootstrap service collects it
    // later.
    if (scene.name() == SceneName::Splash) _appUtils->Bootstrap.Ask();
    for (engine::SceneObject* root : scene.roots()) {
        GameStarter* starter = root->GetComponentInChildren<GameStarter>(true);
        if (!starter) continue;
        _starter = starter;
        starter->Prepare({loop, _preferences, *_appUtils, _settings.dataFolder});
    }
}

}  // namespace game
