#include "gameflow/FullscreenFeature.h"

#include "app/EngineServices.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "gameflow/GameStates.h"

namespace game {
namespace {

class FullscreenEngineListenerSystem final : public ecs::System, public ecs::ExecutePhase {
public:
    explicit FullscreenEngineListenerSystem(Contexts& contexts) : _contexts(contexts) {}

    void Execute() override {
        IsFullscreenModeEnabled(_contexts.gameFlow(), _contexts.dI().screen()->fullScreen());
    }

private:
    Contexts& _contexts;
};

class ControlFullscreenSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit ControlFullscreenSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::ControlFullscreen()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity& entity) override { return entity.hasControlFullscreen(); }

    void Execute(const Entities& entities) override {
        const bool isWanted = entities[0].controlFullscreen().Enable;
        IScreenService& screen = *_contexts.dI().screen();
        if (screen.fullScreen() != isWanted) screen.fullScreen(isWanted);
    }

    Contexts& _contexts;
};

}  // namespace

FullscreenFeature::FullscreenFeature(Contexts& contexts) {
    Add<FullscreenEngineListenerSystem>(contexts);
    Add<ControlFullscreenSystem>(contexts);
}

}  // namespace game
