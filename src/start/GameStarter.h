#pragma once

#include <memory>
#include <string>

#include "ecs/Systems.h"
#include "engine/scene/Component.h"

namespace engine {
class FrameLoop;
class Preferences;
}  // namespace engine

namespace game {

class AppManagerUtils;
class Contexts;

/// Puts the game together when its main scene appears, runs its systems, and takes it apart when the scene goes.
class GameStarter final : public engine::Component, public engine::ApplicationHook {
public:
    static const engine::ComponentClass type;

    /// What the game stands on. It outlives the main scene, and serves the next one.
    struct Ground {
        engine::FrameLoop& loop;
        engine::Preferences& preferences;
        AppManagerUtils& appUtils;
        std::string dataFolder;
    };

    GameStarter();
    ~GameStarter() override;

    /// Fills the contexts with all services: before anything in the scene comes to life.
    void Prepare(const Ground& ground);
    /// One turn of all systems, unless the game rests.
    void Run();

private:
    struct Services;

    void OnStarted() override;
    void OnDestroyed() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

    void UpdateSystems();

    Contexts& _contexts;
    std::unique_ptr<Services> _services;
    /// The log's systems run also when others fail.
    std::unique_ptr<ecs::Feature> _systems, _logSystems;
    bool _isPaused = false, _isQuitting = false;
};

}  // namespace game
