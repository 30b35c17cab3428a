#pragma once

#include "contexts/GameFlow.h"
#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Starts a board that a popup leads to.
class PlayBoardActionSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit PlayBoardActionSystem(Contexts& contexts);

private:
    bool Filter(GameFlowEntity& entity) override { return entity.hasPlayBoardAction(); }
    void Execute(const Entities& actions) override;

    Contexts& _contexts;
};

}  // namespace game
