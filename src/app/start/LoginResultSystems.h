#pragma once

#include "contexts/Plugins.h"
#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Where a login leads: to the preloader, or from the lobby to a new start. After a failure the player chooses again;
/// one who is in the lobby stays there.
class ProcessAuthorizeResultSystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    explicit ProcessAuthorizeResultSystem(Contexts& contexts);

private:
    bool Filter(PluginsEntity& entity) override { return entity.hasAuthorizeResult(); }
    void Execute(const Entities& entities) override;

    void OnSuccess(const std::vector<LoginType>& profiles);
    void OnFailure();

    Contexts& _contexts;
};

/// The choice goes when nobody is waited for any longer.
class HideSignInScreenOnRequestProfileLoginSystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    explicit HideSignInScreenOnRequestProfileLoginSystem(Contexts& contexts);

private:
    bool Filter(PluginsEntity&) override { return true; }
    void Execute(const Entities& entities) override;

    Contexts& _contexts;
};

}  // namespace game
