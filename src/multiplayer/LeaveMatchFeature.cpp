#include "multiplayer/LeaveMatchFeature.h"

#include "backend/hubs/SignalrManager.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "gameflow/GameStates.h"
#include "multiplayer/Acknowledgement.h"
#include "multiplayer/MatchingStateSystem.h"

namespace game {
namespace {

struct FinishAcknowledged {};

class DisconnectGameplayOnCantRematchSystem final : public ecs::ReactiveSystem<GameplayEntity> {
public:
    explicit DisconnectGameplayOnCantRematchSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameplay(), {GameplayMatcher::MatchResult()}), _matching(contexts.matching()) {}

private:
    bool Filter(GameplayEntity& entity) override { return entity.hasMatchResult() && !entity.matchResult().CanRematch; }
    void Execute(const Entities&) override { FinishMatchingFlow(_matching); }

    MatchingContext& _matching;
};

class DisconnectGameplayWhenOpponentLeftSystem final : public ecs::ReactiveSystem<BackendEntity> {
public:
    explicit DisconnectGameplayWhenOpponentLeftSystem(Contexts& contexts)
        : ReactiveSystem(contexts.backend(), {BackendMatcher::OnOpponentLeft()}), _matching(contexts.matching()) {}

private:
    bool Filter(BackendEntity&) override { return true; }
    void Execute(const Entities&) override { FinishMatchingFlow(_matching); }

    MatchingContext& _matching;
};

class SendFinishMatchingRequestSystem final : public MatchingStateSystem {
public:
    explicit SendFinishMatchingRequestSystem(Contexts& contexts)
        : MatchingStateSystem(contexts, MatchingState::Finish) {}

private:
    void OnState() override {
        MatchingContext& matching = _contexts.matching();
        if (_contexts.gameplay().isOpponentLeft() || !matching.hasMatching()) return ReadyToNextStep(matching);
        CallAndHear<FinishAcknowledged>(_contexts.backend(), gameplayhub::Method::FinishMatching,
                                        ToText(matching.matching().Id));
    }
};

class DisconnectGameplaySystem final : public MatchingStateSystem {
public:
    explicit DisconnectGameplaySystem(Contexts& contexts)
        : MatchingStateSystem(contexts, MatchingState::DisconnectGameplay) {}

private:
    void OnState() override {
        _contexts.gameInfo().isSrGameplayConnect(false);
        _contexts.dI().signalRManager()->GameplayDisconnect();
        ReadyToNextStep(_contexts.matching());
    }
};

/// By whatever way the player came back.
class LeaveMatchInLobbySystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit LeaveMatchInLobbySystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override { return IsIn(_contexts.gameFlow(), GameState::Lobby); }
    void Execute(const Entities&) override { FinishMatchingFlow(_contexts.matching()); }

    Contexts& _contexts;
};

/// The context goes at the end of the frame, so that every system has seen the last state.
class MatchingCleanupSystem final : public MatchingStateSystem, public ecs::CleanupPhase {
public:
    explicit MatchingCleanupSystem(Contexts& contexts) : MatchingStateSystem(contexts, MatchingState::Cleanup) {}

    void Cleanup() override {
        if (!_contexts.matching().isCleanupContext()) return;
        const bool isNextWanted = _contexts.matching().isNextMatchingWanted();
        ResetMatching(_contexts);
        if (_contexts.gameplay().hasMatching()) _contexts.gameplay().RemoveMatching();
        if (isNextWanted) InitiateMatchingFlow(_contexts.matching());
    }

private:
    void OnState() override { _contexts.matching().isCleanupContext(true); }
};

}  // namespace

LeaveMatchFeature::LeaveMatchFeature(Contexts& contexts) {
    Add<DisconnectGameplayOnCantRematchSystem>(contexts);
    Add<DisconnectGameplayWhenOpponentLeftSystem>(contexts);
    Add<LeaveMatchInLobbySystem>(contexts);
    Add<SendFinishMatchingRequestSystem>(contexts);
    Add<HandleAcknowledgeSystem<FinishAcknowledged, MatchingState::Finish>>(contexts);
    Add<DisconnectGameplaySystem>(contexts);
    Add<MatchingCleanupSystem>(contexts);
}

}  // namespace game
