#include "gameflow/ShowGameContextUpdateFeature.h"

#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/PlayerData.h"
#include "gameflow/GameStates.h"
#include "gameflow/aftermatch/EndMatchFlowFeature.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameinfo/ConfigSystem.h"

namespace game {
namespace {

/// A way into the lobby, under way while its flag is up.
struct LobbyFlow {
    FlowType Type;
    bool (GameFlowContext::*isInProgress)();
    void (GameFlowContext::*setInProgress)(bool);
};

constexpr LobbyFlow AppLaunch{FlowType::AppLaunch, &GameFlowContext::isAppLaunchInProgress,
                              &GameFlowContext::isAppLaunchInProgress};
constexpr LobbyFlow BackToLobby{FlowType::BackToLobby, &GameFlowContext::isBackToLobbyInProgress,
                                &GameFlowContext::isBackToLobbyInProgress};

class InitALFSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature&) override { _contexts.gameFlow().isAppLaunchInProgress(true); }
};

class InitiateFeaturedQueueSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    InitiateFeaturedQueueSystem(Contexts& contexts, const LobbyFlow& flow)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _contexts(contexts), _flow(flow) {}

private:
    bool Filter(GameFlowEntity&) override {
        return IsIn(_contexts.gameFlow(), GameState::Lobby) && (_contexts.gameFlow().*_flow.isInProgress)();
    }
    void Execute(const Entities&) override { _contexts.featured().CreateEntity().AddFeaturedQueue(_flow.Type); }

    Contexts& _contexts;
    LobbyFlow _flow;
};

class CompleteFlowSystem final : public ecs::ReactiveSystem<FeaturedEntity> {
public:
    CompleteFlowSystem(Contexts& contexts, const LobbyFlow& flow)
        : ReactiveSystem(contexts.featured(), {FeaturedMatcher::OperationStatus()}), _contexts(contexts), _flow(flow) {}

private:
    bool Filter(FeaturedEntity&) override {
        return (_contexts.gameFlow().*_flow.isInProgress)() &&
               GetCurrentStepAlias(_contexts.featured()) == FeaturedQueueStepAlias::Finished;
    }

    void Execute(const Entities&) override {
        (_contexts.gameFlow().*_flow.setInProgress)(false);
        FinishFeaturedStep(_contexts.featured());
    }

    Contexts& _contexts;
    LobbyFlow _flow;
};

/// The offer belongs to the launch.
class CancelVaultLastChanceOnAlfCompleteSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit CancelVaultLastChanceOnAlfCompleteSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {Removed(GameFlowMatcher::AppLaunchInProgress())}),
          _player(contexts.playerData()) {}

private:
    bool Filter(GameFlowEntity&) override { return true; }
    void Execute(const Entities&) override { _player.isHasPendingVaultLastChance(false); }

    PlayerDataContext& _player;
};

}  // namespace

ShowGameContextUpdateFeature::ShowGameContextUpdateFeature(Contexts& contexts) {
    Add<InitALFSystem>(contexts);
    Add<InitiateFeaturedQueueSystem>(contexts, AppLaunch);
    Add<CompleteFlowSystem>(contexts, AppLaunch);
    Add<CancelVaultLastChanceOnAlfCompleteSystem>(contexts);
    Add<InitiateFeaturedQueueSystem>(contexts, BackToLobby);
    Add<CompleteFlowSystem>(contexts, BackToLobby);
    Add<EndMatchFlowFeature>(contexts);
}

}  // namespace game
