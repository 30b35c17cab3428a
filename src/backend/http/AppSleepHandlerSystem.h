#pragma once

#include "app/BuildPlatform.h"
#include "contexts/Input.h"
#include "ecs/Systems.h"

namespace game {

class Contexts;

/// On Android the game starts anew after two minutes in the background, unless a purchase or a login took the player
/// there.
class AppSleepHandlerSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    AppSleepHandlerSystem(Contexts& contexts, BuildPlatform platform);

private:
    bool Filter(InputEntity& entity) override;
    void Execute(const Entities& entities) override;

    Contexts& _contexts;
    BuildPlatform _platform;
};

}  // namespace game
