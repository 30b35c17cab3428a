#pragma once

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "ecs/Systems.h"

namespace game {

/// The buttons of the sign-in screen work again whenever it appears.
class RemoveSignInScreenInteractionSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit RemoveSignInScreenInteractionSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::ShowSignIn()}), _gameFlow(contexts.gameFlow()) {}

private:
    bool Filter(GameFlowEntity& entity) override { return entity.isShowSignIn(); }
    void Execute(const Entities&) override { _gameFlow.isAlreadyInteractWithSignInScreen(false); }

    GameFlowContext& _gameFlow;
};

}  // namespace game
