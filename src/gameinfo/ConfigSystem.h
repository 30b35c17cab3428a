#pragma once

#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "ecs/Systems.h"

namespace game {

/// Reacts to the configuration, and again to each later one that takes its place.
class ConfigSystem : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit ConfigSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::Config()}), _contexts(contexts) {}

protected:
    Contexts& _contexts;

private:
    virtual void OnConfig(const ConfigSignature& config) = 0;

    bool Filter(GameInfoEntity& entity) final { return entity.hasConfig() && entity.config().Config; }
    void Execute(const Entities& entities) final { OnConfig(*entities[0].config().Config); }
};

}  // namespace game
