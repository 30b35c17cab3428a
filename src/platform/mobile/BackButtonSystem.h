#pragma once

#include "contexts/Input.h"
#include "ecs/Systems.h"

namespace game {

class Contexts;

/// The back key closes the popup in front. Without one it leads out of where the player is.
class BackButtonSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit BackButtonSystem(Contexts& contexts);

private:
    bool Filter(InputEntity& entity) override { return entity.isBackButton(); }
    void Execute(const Entities&) override;

    void ClosePopupInFront();
    void Leave();
    void Click(int view, int element);

    Contexts& _contexts;
};

}  // namespace game
