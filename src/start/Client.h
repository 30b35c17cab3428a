#pragma once

#include <memory>
#include <string>

#include "app/AppData.h"
#include "app/BuildPlatform.h"
#include "engine/FrameLoop.h"
#include "engine/net/Network.h"
#include "engine/platform/Preferences.h"
#include "start/GameStarter.h"

namespace game {

/// The whole game but for its server. A program runs its frames, a test steps them:
///
///     Client client({.buildFolder = "build", .dataFolder = folder, .loop = {.step = 1. / 60}});
///     client.Start(server.http.url());
///     while (!IsInLobby()) client.loop.Step();
class Client {
public:
    struct Settings {
        /// With the assets.
        std::string buildFolder;
        /// What the player would miss, and what the game can do without.
        std::string dataFolder, cacheFolder = dataFolder;
        BuildPlatform platform = BuildPlatform::Android;
        engine::FrameLoop::Settings loop{};
        bool hasSound = false;
        /// They see into the game: keys that write its state to files.
        bool isForTesters = false;
    };

    explicit Client(const Settings& settings);
    ~Client();

    /// Shows the splash screen and goes on from there, with the server at that address or, without one, the build's
    /// own.
    void Start(std::string hostUrl = "");
    /// Often, so that a phone that ends the game at any time forgets nothing.
    void SavePreferences();

    engine::FrameLoop loop;
    engine::Network network{loop.stage().clock()};

private:
    void Prepare(engine::Scene& scene);

    Settings _settings;
    AppDataModel _appData;
    engine::Preferences _preferences;
    std::unique_ptr<AppManagerUtils> _appUtils;
    engine::Ref<GameStarter> _starter;
    engine::Subscription _scenes, _nextSave;
};

}  // namespace game
