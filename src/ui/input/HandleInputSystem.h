#pragma once

#include "contexts/Input.h"
#include "ecs/Systems.h"

namespace game {

class Contexts;
struct LevelInfoComponent;

/// What follows from entities with MouseEvent: the choice of a board in the lobby, and the end of a move.
class HandleInputSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit HandleInputSystem(Contexts& contexts);

private:
    bool Filter(InputEntity& entity) override { return entity.hasMouseEvent(); }
    void Execute(const Entities& entities) override;

    void OnLevelItemClick(const std::string& index);
    void OnDoneButtonPressed();
    void SendBoardEvent(const LevelInfoComponent& level);

    Contexts& _contexts;
};

}  // namespace game
