/*
 * Adds two systems: one hands the screen's safe area to the game flow context at initialization,
 * the other sets the frame rate when a config is handled. The frame rate goes out through a
 * function given by the caller, so nothing here depends on the frame loop.
 */
#include "app/EngineFeature.h"

#include "app/BuildSettings.h"
#include "contexts/GameFlow.h"
#include "engine/ui/Screen.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/FeatureSwitches.h"

namespace game {
namespace {

class ScreenSafeAreaSystem final : public ecs::System, public ecs::InitializePhase {
public:
    explicit ScreenSafeAreaSystem(Contexts& contexts) : _gameFlow(contexts.gameFlow()) {}

    void Initialize() override { _gameFlow.ReplaceScreenSafeArea(engine::Screen::current().safeArea); }

private:
    GameFlowContext& _gameFlow;
};

/// Phones save power unless the server asks for more.
class SwitchTo60FpsSystem final : public ConfigSystem {
public:
    SwitchTo60FpsSystem(Contexts& contexts, std::function<void(int)> setFramesPerSecond)
        : ConfigSystem(contexts), _setFramesPerSecond(std::move(setFramesPerSecond)) {}

private:
    void OnConfig(const ConfigSignature&) override {
        // Other platforms keep the rate they have, as the function isn't called for them. It must
        // not be empty on mobile ones, where calling it would throw.
        if (BuildSettings::IsMobilePlatform()) _setFramesPerSecond(SwitchTo60Fps(_contexts.gameInfo()) ? 60 : 30);
    }

    std::function<void(int)> _setFramesPerSecond;
};

}  // namespace

EngineFeature::EngineFeature(Contexts& contexts, std::function<void(int)> setFramesPerSecond) {
    Add<ScreenSafeAreaSystem>(contexts);
    Add<SwitchTo60FpsSystem>(contexts, std::move(setFramesPerSecond));
}

}  // namespace game
