#include "multiplayer/MatchingFeature.h"

#include "app/Timers.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/PlayerData.h"
#include "backend/records/StartMatchingChallengeInfo.h"
#include "backend/records/StartMatchingInfo.h"
#include "contexts/Cleanup.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "gameflow/GameStates.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/PlayerInfos.h"
#include "multiplayer/MatchingFlow.h"
#include "multiplayer/MatchingStateSystem.h"
#include "multiplayer/RestartMatchingFeature.h"
#include "popups/PopupRequests.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {
namespace {

/// Seconds that the opponent is shown, and that the match's server has to answer.
constexpr double ShowOpponentTime = 2, ConnectTime = 30, FinishTime = 5;

/// Any answer says that the server has heard it.
struct StartAcknowledged {};
struct FinishAcknowledged {};

template <class TAnswer, class TMethod, class TArgument>
void CallAndHear(BackendContext& backend, TMethod method, const TArgument& argument) {
    MakeCall(backend, HubOf(method), ToText(method), WriteJson(argument),
             [](const boost::json::value&) -> std::any { return TAnswer(); });
}

void Reset(Contexts& contexts) {
    for (MatchingEntity& entity : contexts.matching().entities()) entity.Destroy();
    for (BackendEntity& found : contexts.backend().GetGroup(BackendMatcher::MatchingFound()).entities())
        found.Destroy();
    CancelTimer(contexts.timers(), TimerName::OpponentAvatar);
}

/// Nobody was found, or there is no way to the match: back to where the player came from.
void Fail(Contexts& contexts) {
    Reset(contexts);
    GameInfoContext& gameInfo = contexts.gameInfo();
    GameFlowContext& gameFlow = contexts.gameFlow();
    gameInfo.isSrGameplayConnect(false);
    gameInfo.isTryingFinishMatching(false);
    gameInfo.isUpdateLevelInfos(true);
    if (gameFlow.hasStartLevel()) gameFlow.RemoveStartLevel();
    for (const PopupAlias alias : {PopupAlias::Inform, PopupAlias::Matching, PopupAlias::PvFMatching})
        ClosePopup(contexts.popup(), alias);
    if (IsInLobbyExtended(gameFlow))
        gameFlow.ReplaceGameplayResourcesState(ResourceState::Clean);
    else
        gameFlow.ReplaceGameState(GameState::Lobby);
}

/// Reacts to a popup that has opened (Input) or closed (Cleanup).
template <class TEntity>
class PopupNoticeSystem : public ecs::ReactiveSystem<TEntity> {
protected:
    PopupNoticeSystem(Contexts& contexts, ecs::ContextOf<TEntity>& context, const ecs::MatcherOf<TEntity>& notice)
        : ecs::ReactiveSystem<TEntity>(context, {notice}), _contexts(contexts) {}

    Contexts& _contexts;

private:
    virtual bool Concerns(PopupAlias alias) = 0;
    virtual void OnNotice() = 0;

    bool Filter(TEntity& entity) final {
        return entity.hasUiPopupPlayAnimation() && Concerns(entity.uiPopupPlayAnimation().Alias);
    }
    void Execute(const typename PopupNoticeSystem::Entities&) final { OnNotice(); }
};

class PopupOpenedSystem : public PopupNoticeSystem<InputEntity> {
public:
    explicit PopupOpenedSystem(Contexts& contexts)
        : PopupNoticeSystem(contexts, contexts.input(), InputMatcher::UiPopupPlayAnimation()) {}
};

class PopupClosedSystem : public PopupNoticeSystem<CleanupEntity> {
public:
    explicit PopupClosedSystem(Contexts& contexts)
        : PopupNoticeSystem(contexts, contexts.cleanup(), CleanupMatcher::UiPopupPlayAnimation()) {}
};

class HandleMatchingPopupOpenedSystem final : public PopupOpenedSystem {
public:
    using PopupOpenedSystem::PopupOpenedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        return alias == PopupAlias::Matching && IsInState(_contexts.matching(), MatchingState::OpenMatchingPopup);
    }
    void OnNotice() override { ReadyToNextStep(_contexts.matching()); }
};

class CloseMatchingPopupSystem final : public MatchingStateSystem {
public:
    explicit CloseMatchingPopupSystem(Contexts& contexts) : MatchingStateSystem(contexts, MatchingState::Active) {}

private:
    void OnState() override { ClosePopup(_contexts.popup(), PopupAlias::Matching, *this); }
};

class OpenGameplaySystem final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        return alias == PopupAlias::Matching && IsInState(_contexts.matching(), MatchingState::Active) &&
               _contexts.matching().hasMatching() && _contexts.gameFlow().hasStartLevel();
    }

    void OnNotice() override {
        const std::string levelKey = _contexts.gameFlow().startLevel().LevelKey;
        GameplayContext& gameplay = _contexts.gameplay();
        gameplay.ReplaceMatching(_contexts.matching().matching().Id, levelKey);
        gameplay.matchingEntity()->isNotDestroyableDuringGameplay(true);
        const GameInfoEntity* level = GetLevelInfo(_contexts.gameInfo(), levelKey);
        if (level && gameplay.GetGroup(GameplayMatcher::LevelInfo()).count() == 0) {
            GameplayEntity& board = gameplay.CreateEntity();
            board.Put(level->levelInfo());
            board.isNotDestroyableDuringGameplay(true);
        }
        _contexts.gameFlow().ReplaceGameState(GameState::Gameplay);
        _contexts.gameFlow().RemoveStartLevel();
    }
};

/// The context goes at the end of the frame, so that every system has seen the last state.
class MatchingCleanupSystem final : public MatchingStateSystem, public ecs::CleanupPhase {
public:
    explicit MatchingCleanupSystem(Contexts& contexts) : MatchingStateSystem(contexts, MatchingState::Cleanup) {}

    void Cleanup() override {
        if (!_contexts.matching().isCleanupContext()) return;
        Reset(_contexts);
        if (_contexts.gameplay().hasMatching()) _contexts.gameplay().RemoveMatching();
    }

private:
    void OnState() override { _contexts.matching().isCleanupContext(true); }
};

class MatchingFailedSystem final : public ecs::ReactiveSystem<BackendEntity> {
public:
    explicit MatchingFailedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.backend(), {BackendMatcher::MatchingFailed()}), _contexts(contexts) {}

private:
    /// Once the match runs, the search is over.
    bool Filter(BackendEntity&) override {
        MatchingContext& matching = _contexts.matching();
        return matching.hasMatchingFlow() && matching.matchingFlow().CurrentState < MatchingState::Active;
    }
    void Execute(const Entities&) override { Fail(_contexts); }

    Contexts& _contexts;
};

/// The player doesn't want to wait any longer. What has been asked too early is told as soon as the server searches.
class MatchingCloseSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit MatchingCloseSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::MatchingClose()}), _contexts(contexts) {}

private:
    bool Filter(InputEntity&) override {
        MatchingContext& matching = _contexts.matching();
        return matching.hasMatchingFlow() && matching.matchingFlow().CurrentState <= MatchingState::FindingOpponent;
    }

    void Execute(const Entities&) override {
        _contexts.gameInfo().isTryingFinishMatching(true);
        if (IsInState(_contexts.matching(), MatchingState::FindingOpponent))
            MakeSimpleCall(_contexts.backend(), matchinghub::Method::TryFinishMatching);
    }

    Contexts& _contexts;
};

class CloseEarlySystem final : public MatchingStateSystem {
public:
    explicit CloseEarlySystem(Contexts& contexts) : MatchingStateSystem(contexts, MatchingState::FindingOpponent) {}

private:
    void OnState() override {
        if (_contexts.gameInfo().isTryingFinishMatching())
            MakeSimpleCall(_contexts.backend(), matchinghub::Method::TryFinishMatching);
    }
};

class MatchingCloseButtonReactOnConfigSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature&) override {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        gameInfo.isMatchingCloseButtonEnabled(IsMatchingCloseButtonFeatureOn(gameInfo));
    }
};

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

class MatchingOpponentAvatarTimerCompletedSystem final : public ecs::ReactiveSystem<TimersEntity> {
public:
    explicit MatchingOpponentAvatarTimerCompletedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.timers(), {TimersMatcher::TimerState()}), _matching(contexts.matching()) {}

private:
    bool Filter(TimersEntity& timer) override {
        return IsTimerInState(timer, TimerName::OpponentAvatar, TimerStatus::Completed) &&
               IsInState(_matching, MatchingState::MatchingReceived);
    }
    void Execute(const Entities&) override { ReadyToNextStep(_matching); }

    MatchingContext& _matching;
};

class OpenWaitingPopupOnMatchingPopupCloseSystem final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        return alias == PopupAlias::Matching && _contexts.matching().hasMatching();
    }
    void OnNotice() override { ShowWaiting(_contexts.popup(), true, *this, "Waiting for opponent..."); }
};

class SendStartMatchingRequestSystem final : public MatchingStateSystem {
public:
    explicit SendStartMatchingRequestSystem(Contexts& contexts)
        : MatchingStateSystem(contexts, MatchingState::SendMatchingRequest) {}

private:
    void OnState() override {
        if (!_contexts.gameFlow().hasStartLevel()) return Fail(_contexts);
        const StartLevelComponent& start = _contexts.gameFlow().startLevel();
        if (start.IsChallenge)
            Call(matchinghub::Method::StartEventMatching,
                 StartMatchingChallengeInfo{start.ChallengeId, start.BenchmarkId});
        else
            Call(matchinghub::Method::StartMatching,
                 StartMatchingInfo{.Force = true, .LocationId = start.LevelKey, .CouponId = start.CouponId});
    }

    template <class TInfo>
    void Call(matchinghub::Method method, const TInfo& info) {
        CallAndHear<StartAcknowledged>(_contexts.backend(), method, info);
    }
};

/// Goes on when the server has answered a call.
template <class TAnswer, MatchingState state>
class HandleAcknowledgeSystem final : public ecs::ReactiveSystem<BackendEntity> {
public:
    explicit HandleAcknowledgeSystem(Contexts& contexts)
        : ReactiveSystem(contexts.backend(), {BackendMatcher::ResponseData()}), _matching(contexts.matching()) {}

private:
    bool Filter(BackendEntity& call) override { return ResponseOf<TAnswer>(call); }

    void Execute(const Entities& calls) override {
        for (BackendEntity& call : calls) call.isReadyToDestroy(true);
        if (IsInState(_matching, state)) ReadyToNextStep(_matching);
    }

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
        _timeout = engine::rx::Timer(FinishTime)([&matching](engine::Unit) {
            if (IsInState(matching, MatchingState::Finish)) ReadyToNextStep(matching);
        });
    }

    engine::Subscription _timeout;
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

class UpdateOpponentDataOnMatchingFoundSystem final : public MatchingStateSystem {
public:
    explicit UpdateOpponentDataOnMatchingFoundSystem(Contexts& contexts)
        : MatchingStateSystem(contexts, MatchingState::MatchingReceived) {}

private:
    void OnState() override {
        const BackendEntity* found = _contexts.backend().GetGroup(BackendMatcher::MatchingFound()).single();
        OpponentData(_contexts.gameInfo())->ReplacePlayerData(found->matchingFound().Opponent);
        StartTimer(_contexts.timers(), TimerName::OpponentAvatar, TimeSpan::FromSeconds(ShowOpponentTime));
    }
};

class ConnectToGameplayServerSystem final : public MatchingStateSystem {
public:
    explicit ConnectToGameplayServerSystem(Contexts& contexts)
        : MatchingStateSystem(contexts, MatchingState::ConnectToGameplay) {}

private:
    void OnState() override {
        const BackendEntity* found = _contexts.backend().GetGroup(BackendMatcher::MatchingFound()).single();
        _contexts.dI().signalRManager()->GameplayConnect([this] { OnConnected(); },
                                                         found->matchingFound().GameServerUrl);
        _timeout = engine::rx::Timer(ConnectTime)([this](engine::Unit) {
            if (!IsInState(_contexts.matching(), MatchingState::ConnectToGameplay)) return;
            _log.Error("The match's server doesn't answer.");
            Fail(_contexts);
        });
    }

    void OnConnected() {
        _log.Info("GameServerConnected");
        _timeout.End();
        _contexts.gameInfo().isSrGameplayConnect(true);
        if (IsInState(_contexts.matching(), MatchingState::ConnectToGameplay)) ReadyToNextStep(_contexts.matching());
    }

    Logger _log{typeid(ConnectToGameplayServerSystem)};
    engine::Subscription _timeout;
};

class MatchingFlowManageSystem final : public ecs::ReactiveSystem<MatchingEntity> {
public:
    explicit MatchingFlowManageSystem(Contexts& contexts)
        : ReactiveSystem(contexts.matching(), {MatchingMatcher::ReadyToNextFlowStep()}),
          _matching(contexts.matching()) {}

private:
    bool Filter(MatchingEntity&) override { return true; }

    /// However many have asked, it is one step.
    void Execute(const Entities& requests) override {
        for (MatchingEntity& request : requests) request.Destroy();
        MatchingState state = MatchingState::OpenMatchingPopup;
        if (_matching.hasMatchingFlow()) state = Next(_matching.matchingFlow().CurrentState);
        _matching.ReplaceMatchingFlow(state);
        _log.Info("Current Matching state: {0}", state);
    }

    static MatchingState Next(MatchingState state) {
        return static_cast<MatchingState>(
            std::min(static_cast<int>(state) + 1, static_cast<int>(MatchingState::Cleanup)));
    }

    Logger _log{typeid(MatchingFlowManageSystem)};
    MatchingContext& _matching;
};

void OpenMatchingPopup(Contexts& contexts, const Caller& caller) {
    OpenPopup(contexts.popup(), PopupAlias::Matching, caller);
}

class OpenRegularMatchingPopupSystem final : public MatchingStateSystem {
public:
    explicit OpenRegularMatchingPopupSystem(Contexts& contexts)
        : MatchingStateSystem(contexts, MatchingState::OpenMatchingPopup) {}

private:
    void OnState() override {
        if (!IsShowingNow(_contexts.popup(),
                          {PopupAlias::BoardDescriptionPopup, PopupAlias::BtbPregamePopup,
                           PopupAlias::AchievementsPregamePopup, PopupAlias::PvFBoardDescriptionPopup}))
            OpenMatchingPopup(_contexts, *this);
    }
};

class OpenMatchingPopupWhenPregamePopupClosedSystem final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        return IsPregamePopup(alias) && IsInState(_contexts.matching(), MatchingState::OpenMatchingPopup);
    }
    void OnNotice() override { OpenMatchingPopup(_contexts, *this); }
};

class OpenMatchingWithoutPregameSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit OpenMatchingWithoutPregameSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameplayResourcesState()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasGameplayResourcesState() &&
               entity.gameplayResourcesState().State == ResourceState::Downloaded &&
               _contexts.gameFlow().hasStartLevel() && !_contexts.gameFlow().startLevel().NeedBoardDescriptionPopup;
    }
    void Execute(const Entities&) override { InitiateMatchingFlow(_contexts.matching()); }

    Contexts& _contexts;
};

class MatchingFoundSystem final : public ecs::System, public ecs::ExecutePhase {
public:
    explicit MatchingFoundSystem(Contexts& contexts)
        : _contexts(contexts), _found(contexts.backend().GetGroup(BackendMatcher::MatchingFound())) {}

    /// One that came before the flow was ready for it has waited.
    void Execute() override {
        MatchingContext& matching = _contexts.matching();
        if (_found.count() == 0) return;
        for (BackendEntity& found : _found.entities()) found.isReadyToDestroy(false);
        if (!IsInState(matching, MatchingState::FindingOpponent) || matching.hasMatching()) return;
        _contexts.gameInfo().isTryingFinishMatching(false);
        const auto all = _found.entities();
        BackendEntity& newest = all[all.size() - 1];
        for (BackendEntity& found : all)
            if (&found != &newest) found.Destroy();
        matching.ReplaceMatching(newest.matchingFound().MatchingId, _contexts.gameFlow().startLevel().LevelKey);
        ReadyToNextStep(matching);
    }

private:
    Contexts& _contexts;
    ecs::GroupOf<BackendEntity> _found;
};

}  // namespace

MatchingFeature::MatchingFeature(Contexts& contexts) {
    Add<HandleMatchingPopupOpenedSystem>(contexts);
    Add<CloseMatchingPopupSystem>(contexts);
    Add<OpenGameplaySystem>(contexts);
    Add<MatchingCleanupSystem>(contexts);
    Add<RestartMatchingFeature>(contexts);
    Add<MatchingFailedSystem>(contexts);
    Add<MatchingCloseSystem>(contexts);
    Add<MatchingCloseButtonReactOnConfigSystem>(contexts);
    Add<OnGameplayLoadResourcesFeature>(contexts);
    Add<DisconnectGameplayOnCantRematchSystem>(contexts);
    Add<DisconnectGameplayWhenOpponentLeftSystem>(contexts);
    Add<MatchingOpponentAvatarTimerCompletedSystem>(contexts);
    Add<OpenWaitingPopupOnMatchingPopupCloseSystem>(contexts);
    Add<SendStartMatchingRequestSystem>(contexts);
    Add<HandleAcknowledgeSystem<StartAcknowledged, MatchingState::SendMatchingRequest>>(contexts);
    Add<SendFinishMatchingRequestSystem>(contexts);
    Add<HandleAcknowledgeSystem<FinishAcknowledged, MatchingState::Finish>>(contexts);
    Add<DisconnectGameplaySystem>(contexts);
    Add<UpdateOpponentDataOnMatchingFoundSystem>(contexts);
    Add<ConnectToGameplayServerSystem>(contexts);
    Add<MatchingFlowManageSystem>(contexts);
    Add<OpenRegularMatchingPopupSystem>(contexts);
    Add<OpenMatchingPopupWhenPregamePopupClosedSystem>(contexts);
    Add<OpenMatchingWithoutPregameSystem>(contexts);
    Add<CloseEarlySystem>(contexts);
    Add<MatchingFoundSystem>(contexts);
}

}  // namespace game
