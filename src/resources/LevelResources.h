#pragma once

#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "ecs/Systems.h"
#include "engine/assets/Assets.h"
#include "engine/rx/Subscription.h"

namespace game {

class Contexts;
class GameResourcesContext;

/// Whether the pictures of that board are there.
bool BoardResourcesAvailable(GameResourcesContext& resources, const std::string& locationId);

/// Loads the pictures and the music of the board that the player is about to play on, on the GameFlow flag
/// StartLoadLevel. They become four entities of GameResources; without them the player is back in the lobby.
class StartLoadLevelSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit StartLoadLevelSystem(Contexts& contexts);

private:
    bool Filter(GameFlowEntity& entity) override { return entity.isStartLoadLevel(); }
    void Execute(const Entities& entities) override;

    void DownloadResourcesForLevel(const LevelInfoComponent& levelInfo);
    void LoadFromBundle(const std::string& bundleName, const std::string& locationId);
    void ProcessAssetBundle(const engine::AssetBundle& bundle, const std::string& locationId);
    void UpdateProgress(float value);
    void FailLoadLevel(std::exception_ptr failure);

    Contexts& _contexts;
    engine::Subscription _manifest, _bundle;
};

/// Lets go of all that when nobody is going to play there any more.
class CleanupGameplayResourcesSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit CleanupGameplayResourcesSystem(Contexts& contexts);

private:
    bool Filter(GameFlowEntity& entity) override;
    void Execute(const Entities& entities) override;

    Contexts& _contexts;
};

}  // namespace game
