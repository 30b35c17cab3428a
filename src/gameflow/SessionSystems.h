#pragma once

#include "contexts/GameFlow.h"
#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Tells again on each screen that the session has ended: the change may have closed the popup.
class SessionExpiredRethrowOnGameStateChangedSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit SessionExpiredRethrowOnGameStateChangedSystem(Contexts& contexts);

private:
    bool Filter(GameFlowEntity&) override;
    void Execute(const Entities&) override;

    GameFlowContext& _gameFlow;
};

/// Leaves the player nothing but the popup that starts the game anew.
class HandleSessionExpiredSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit HandleSessionExpiredSystem(Contexts& contexts);

private:
    bool Filter(GameFlowEntity& entity) override;
    void Execute(const Entities&) override;

    Contexts& _contexts;
};

/// Asks the player where to go on when the account is in use elsewhere.
class SwitchSessionEventSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit SwitchSessionEventSystem(Contexts& contexts);

private:
    bool Filter(GameFlowEntity&) override;
    void Execute(const Entities&) override;

    Contexts& _contexts;
};

}  // namespace game
