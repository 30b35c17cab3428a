#include "gameinfo/GameInfoFeatures.h"

#include "app/preloader/PreloaderFeature.h"
#include "backend/http/PingBackendSystem.h"
#include "backend/hubs/HoldConnectionFeature.h"
#include "backend/hubs/SignalRInfoFeature.h"
#include "backend/requests/GetContactUsURL.h"
#include "contexts/GameFlow.h"
#include "gameinfo/Ask.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/ExperienceFeature.h"
#include "gameinfo/GameConfigFeature.h"
#include "gameinfo/LevelInfosFeature.h"
#include "gameinfo/PlayerInfoFeature.h"
#include "gameinfo/WalletFeature.h"

namespace game {
namespace {

/// Matchmaking puts the opponent there.
class InitGameInfoSystem final : public ecs::System, public ecs::InitializePhase {
public:
    explicit InitGameInfoSystem(Contexts& contexts) : _gameInfo(contexts.gameInfo()) {}

    void Initialize() override { _gameInfo.CreateEntity().AddPlayerData(nullptr); }

private:
    GameInfoContext& _gameInfo;
};

class SettingsGetContactUsUrlSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature&) override {
        Ask(_contexts, GetContactUsURL(), [&gameFlow = _contexts.gameFlow()](const ContactUsUrl& answer) {
            gameFlow.ReplaceSettingsContactUs(answer.URL);
        });
    }
};

class CleanupReadyToDestroyEntitiesSystem final : public ecs::NextFrameCleanupSystem {
public:
    explicit CleanupReadyToDestroyEntitiesSystem(Contexts& contexts)
        : NextFrameCleanupSystem(contexts.gameInfo(), GameInfoMatcher::ReadyToDestroy()) {}
};

}  // namespace

GameInfoFeatures::GameInfoFeatures(Contexts& contexts) {
    Add<InitGameInfoSystem>(contexts);
    Add<HoldConnectionFeature>(contexts);
    Add<SignalRInfoFeature>(contexts);
    Add<GameConfigFeature>(contexts);
    Add<LevelInfosFeature>(contexts);
    Add<PlayerInfoFeature>(contexts);
    Add<WalletFeature>(contexts);
    Add<ExperienceFeature>(contexts);
    Add<PlayerDetailsFeature>(contexts);
    Add<PingBackendSystem>(contexts);
    Add<UserCoinsFeature>(contexts);
    Add<LevelsLockUpdatingFeature>(contexts);
    Add<SettingsGetContactUsUrlSystem>(contexts);
    Add<PreloaderFeature>(contexts);
    Add<CleanupReadyToDestroyEntitiesSystem>(contexts);
}

}  // namespace game
