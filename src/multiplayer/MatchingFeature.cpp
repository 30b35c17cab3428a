#include "multiplayer/MatchingFeature.h"

#include "app/TimerCompletedSystem.h"
#include "app/Timers.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Opponent.h"
#include "backend/records/PlayerData.h"
#include "backend/records/StartMatchingChallengeInfo.h"
#include "backend/records/StartMatchingInfo.h"
#include "contexts/DI.h"
#include "contexts/Ftue.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "engine/scene/Stage.h"
#include "ftue/FtueItems.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/PlayerInfos.h"
#include "multiplayer/Acknowledgement.h"
#include "multiplayer/LeaveMatchFeature.h"
#include "multiplayer/MatchingFlow.h"
#include "multiplayer/MatchingStateSystem.h"
#include "multiplayer/OpenMatchingPopupFeature.h"
#include "multiplayer/RestartMatchingFeature.h"
#include "popups/PopupNoticeSystem.h"
#include "popups/PopupRequests.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {
namespace {

/// Seconds that the opponent is shown, and that the server has to end a search.
constexpr double ShowOpponentTime = 2, CloseTime = 5;

struct StartAcknowledged {};

bool IsStartOfSearch(const BackendEntity& call) {
    if (!call.hasHubInfo() || call.hubInfo().Hub != HubName::Matching) return false;
    const std::string& method = call.hubInfo().MethodName;
    return method == ToText(matchinghub::Method::StartMatching) ||
           method == ToText(matchinghub::Method::StartEventMatching);
}

/// A search that the server hasn't heard of yet must not begin when nobody waits for it any more.
void WithdrawStart(BackendContext& backend) {
    for (BackendEntity& call : backend.GetGroup(BackendMatcher::HubInfo()).entities())
        if (IsStartOfSearch(call)) call.isReadyToDestroy(true);
}

/// Nobody was found, or there is no way to the match: back to where the player came from.
void Fail(Contexts& contexts) {
    ResetMatching(contexts);
    WithdrawStart(contexts.backend());
    CancelTimer(contexts.timers(), TimerName::MatchingTimeOut);
    contexts.dI().signalRManager()->GameplayDisconnect();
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

/// As above, and the server may still be looking.
void GiveUp(Contexts& contexts) {
    Fail(contexts);
    MakeSimpleCall(contexts.backend(), matchinghub::Method::TryFinishMatching);
}

class HandleMatchingPopupOpenedSystem final : public PopupOpenedSystem {
public:
    using PopupOpenedSystem::PopupOpenedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        return alias == PopupAlias::Matching && IsInState(_contexts.matching(), MatchingState::OpenMatchingPopup);
    }

    void OnNotice() override {
        ReadyToNextStep(_contexts.matching());
        GameInfoContext& gameInfo = _contexts.gameInfo();
        if (gameInfo.hasConfig() && gameInfo.config().Config->Opponent)
            StartTimer(_contexts.timers(), TimerName::Matching, {gameInfo.config().Config->Opponent->TimerDelay});
    }
};

/// Without its popup nobody could end the search: it was closed with all others, or couldn't be loaded.
class EndWithMatchingPopupSystem final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        MatchingContext& matching = _contexts.matching();
        return alias == PopupAlias::Matching && matching.hasMatchingFlow() &&
               matching.matchingFlow().CurrentState < MatchingState::Active &&
               !IsShowingNowOrPending(_contexts.popup(), PopupAlias::Matching);
    }
    void OnNotice() override { GiveUp(_contexts); }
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

class MatchingFailedSystem final : public ecs::ReactiveSystem<BackendEntity> {
public:
    explicit MatchingFailedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.backend(), {BackendMatcher::MatchingFailed()}), _contexts(contexts) {}

private:
    /// Before the player has asked it concerns the last search, and once the match runs this one is over.
    bool Filter(BackendEntity&) override {
        MatchingContext& matching = _contexts.matching();
        return matching.hasMatchingFlow() && matching.matchingFlow().CurrentState > MatchingState::OpenMatchingPopup &&
               matching.matchingFlow().CurrentState < MatchingState::Active;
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
        _patience = engine::Stage::current().After(CloseTime, [this] {
            if (_contexts.gameInfo().isTryingFinishMatching()) GiveUp(_contexts);
        });
    }

    Contexts& _contexts;
    engine::Subscription _patience;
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

/// Who learns the game can't leave the search.
class MatchingCloseButtonSystem final : public ecs::ReactiveSystemBase {
public:
    explicit MatchingCloseButtonSystem(Contexts& contexts)
        : ReactiveSystemBase(
              {{&contexts.gameInfo().Context::GetGroup(GameInfoMatcher::Config()), ecs::GroupEvent::Added},
               {&contexts.ftue().Context::GetGroup(FtueMatcher::GameplayFtue()), ecs::GroupEvent::Added}}),
          _contexts(contexts) {}

private:
    bool FilterEntity(ecs::Entity&) override { return true; }

    void ExecuteEntities(const std::vector<ecs::Entity*>&) override {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        gameInfo.isMatchingCloseButtonEnabled(IsMatchingCloseButtonFeatureOn(gameInfo) &&
                                              !IsGameplayFtueRunning(_contexts.ftue()));
    }

    Contexts& _contexts;
};

class MatchingOpponentAvatarTimerCompletedSystem final : public TimerCompletedSystem {
public:
    explicit MatchingOpponentAvatarTimerCompletedSystem(Contexts& contexts)
        : TimerCompletedSystem(contexts, TimerName::OpponentAvatar) {}

private:
    bool Matters() override { return IsInState(_contexts.matching(), MatchingState::MatchingReceived); }
    void OnCompleted() override { ReadyToNextStep(_contexts.matching()); }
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
        ForgetFoundMatches(_contexts.backend());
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

class StartRefusedSystem final : public ecs::ReactiveSystem<BackendEntity> {
public:
    explicit StartRefusedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.backend(), {BackendMatcher::ReadyToDestroy()}), _contexts(contexts) {}

private:
    bool Filter(BackendEntity& call) override {
        return IsStartOfSearch(call) && !call.hasResponseData() &&
               IsInState(_contexts.matching(), MatchingState::SendMatchingRequest);
    }
    void Execute(const Entities&) override { Fail(_contexts); }

    Contexts& _contexts;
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
    }

    void OnConnected() {
        _log.Info("GameServerConnected");
        _contexts.gameInfo().isSrGameplayConnect(true);
        if (IsInState(_contexts.matching(), MatchingState::ConnectToGameplay)) ReadyToNextStep(_contexts.matching());
    }

    Logger _log{typeid(ConnectToGameplayServerSystem)};
};

/// No step lasts for ever: a server that keeps silent doesn't keep the player from the next match.
class MatchingTimeLimitSystem final : public ecs::ReactiveSystem<MatchingEntity> {
public:
    explicit MatchingTimeLimitSystem(Contexts& contexts)
        : ReactiveSystem(contexts.matching(), {AddedOrRemoved(MatchingMatcher::MatchingFlow())}), _contexts(contexts) {}

private:
    bool Filter(MatchingEntity&) override { return true; }

    void Execute(const Entities&) override {
        _limit.End();
        if (!_contexts.matching().hasMatchingFlow()) return;
        const MatchingState state = _contexts.matching().matchingFlow().CurrentState;
        if (state < MatchingState::Active)
            After(state == MatchingState::FindingOpponent ? 300 : 30, [this] { GiveUp(_contexts); });
        else if (state == MatchingState::Active)
            After(75, [this] { LeaveUnlessStarted(); });
        else
            After(5, [this] { ReadyToNextStep(_contexts.matching()); });
    }

    void After(double seconds, std::function<void()> act) {
        _limit = engine::Stage::current().After(seconds, std::move(act));
    }

    /// The server itself gives up earlier on an opponent who doesn't come.
    void LeaveUnlessStarted() {
        // A game that is being started anew has put its match away.
        if (_contexts.gameplay().hasMatch() || IsIn(_contexts.gameFlow(), GameState::ExitGame)) return;
        ShowWaiting(_contexts.popup(), false, *this);
        _contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    }

    Contexts& _contexts;
    engine::Subscription _limit;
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

class MatchingFoundSystem final : public ecs::System, public ecs::ExecutePhase {
public:
    explicit MatchingFoundSystem(Contexts& contexts)
        : _contexts(contexts), _found(contexts.backend().GetGroup(BackendMatcher::MatchingFound())) {}

    /// One that came before the flow was ready for it has waited.
    void Execute() override {
        MatchingContext& matching = _contexts.matching();
        if (_found.count() == 0 || !IsInState(matching, MatchingState::FindingOpponent) || matching.hasMatching())
            return;
        _contexts.gameInfo().isTryingFinishMatching(false);
        for (const TimerName timer : {TimerName::Matching, TimerName::MatchingTimeOut})
            CancelTimer(_contexts.timers(), timer);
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
    Add<EndWithMatchingPopupSystem>(contexts);
    Add<CloseMatchingPopupSystem>(contexts);
    Add<OpenGameplaySystem>(contexts);
    Add<RestartMatchingFeature>(contexts);
    Add<MatchingFailedSystem>(contexts);
    Add<MatchingCloseSystem>(contexts);
    Add<MatchingCloseButtonSystem>(contexts);
    Add<OnGameplayLoadResourcesFeature>(contexts);
    Add<MatchingOpponentAvatarTimerCompletedSystem>(contexts);
    Add<OpenWaitingPopupOnMatchingPopupCloseSystem>(contexts);
    Add<SendStartMatchingRequestSystem>(contexts);
    Add<StartRefusedSystem>(contexts);
    Add<HandleAcknowledgeSystem<StartAcknowledged, MatchingState::SendMatchingRequest>>(contexts);
    Add<LeaveMatchFeature>(contexts);
    Add<UpdateOpponentDataOnMatchingFoundSystem>(contexts);
    Add<ConnectToGameplayServerSystem>(contexts);
    Add<MatchingFlowManageSystem>(contexts);
    Add<MatchingTimeLimitSystem>(contexts);
    Add<OpenMatchingPopupFeature>(contexts);
    Add<CloseEarlySystem>(contexts);
    Add<MatchingFoundSystem>(contexts);
}

}  // namespace game
