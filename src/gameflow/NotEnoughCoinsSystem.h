#pragma once

#include "contexts/GameFlow.h"
#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Answers everybody who found the player short of coins.
class NotEnoughCoinsSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit NotEnoughCoinsSystem(Contexts& contexts);

private:
    bool Filter(GameFlowEntity& entity) override { return entity.hasNotEnoughCoins(); }
    void Execute(const Entities& shortages) override;

    Contexts& _contexts;
};

}  // namespace game
