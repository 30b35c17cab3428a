#pragma once

#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "ecs/Systems.h"
#include "engine/rx/Subscription.h"

namespace game {

class Contexts;
class GameResourcesContext;
struct BoardArt;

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
    void CreateResources(const BoardArt& art, const std::string& locationId);
    void UpdateProgress(float value);
    void FailLoadLevel();

    Contexts& _contexts;
    engine::Subscription _manifest, _art;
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
