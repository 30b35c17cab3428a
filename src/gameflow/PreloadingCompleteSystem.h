#pragma once

#include "contexts/GameFlow.h"
#include "ecs/Systems.h"
#include "engine/rx/Subscription.h"

namespace game {

class Contexts;

/// Opens the lobby one second after the last thing has been loaded.
class PreloadingCompleteSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit PreloadingCompleteSystem(Contexts& contexts);

private:
    bool Filter(GameFlowEntity&) override { return true; }
    void Execute(const Entities& entities) override;

    GameFlowContext& _gameFlow;
    engine::Subscription _opening;
};

}  // namespace game
