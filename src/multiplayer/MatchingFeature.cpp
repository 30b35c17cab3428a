#include "app/Features.h"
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
#include "contexts/Input.h"
#include "contexts/Matching.h"
#include "contexts/PlayWithFriends.h"
#include "engine/scene/Stage.h"
#include "events/break_the_board/Promotion.h"
#include "ftue/FtueItems.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/PlayerInfos.h"
#include "multiplayer/Acknowledgement.h"
#include "multiplayer/friends/Friends.h"
#include "popups/Bubbles.h"
#include "popups/GamePopup.h"
#include "popups/LobbyPopup.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

/// Seconds that the opponent is shown, and that the server has to end a search.
static constexpr double ShowOpponentTime = 2, CloseTime = 5;

struct StartAcknowledged {};

static bool IsStartOfSearch(const BackendEntity& call) {
    if (!call.hasHubInfo() || call.hubInfo().Hub != HubName::Matching) return false;
    const std::string& method = call.hubInfo().MethodName;
    return method == ToText(matchinghub::Method::StartMatching) ||
           method == ToText(matchinghub::Method::StartEventMatching) ||
           method == ToText(matchinghub::Method::StartPvFMatching);
}

/// A search that the server hasn't heard of yet must not begin when nobody waits for it any more.
static void WithdrawStart(BackendContext& backend) {
    for (BackendEntity& call : backend.GetGroup(BackendMatcher::HubInfo()).entities())
        if (IsStartOfSearch(call)) call.isReadyToDestroy(true);
}

/// Nobody was found, or there is no way to the match: back to where the player came from.
static void Fail(Contexts& contexts) {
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
    for (const PopupAlias alias : {GamePopup::Inform, MultiplayerPopup::Matching, MultiplayerPopup::PvFMatching})
        ClosePopup(contexts.popup(), alias);
    if (contexts.playWithFriends().isPlayWithFriend()) contexts.playWithFriends().isPvFMatchingFailed(true);
    if (IsInLobbyExtended(gameFlow))
        gameFlow.ReplaceGameplayResourcesState(ResourceState::Clean);
    else
        gameFlow.ReplaceGameState(GameState::Lobby);
}

static void TryFinish(Contexts& contexts) {
    MakeSimpleCall(contexts.backend(), matchinghub::Method::TryFinishMatching);
}

/// As above, and the server may still be looking.
static void GiveUp(Contexts& contexts) {
    Fail(contexts);
    TryFinish(contexts);
}

/// Not yet at the table.
static bool IsSearching(MatchingContext& matching) {
    return matching.hasMatchingFlow() && matching.matchingFlow().CurrentState < MatchingState::Active;
}

static void EnterMatch(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const std::string levelKey = contexts.gameFlow().startLevel().LevelKey;
    gameplay.ReplaceMatching(contexts.matching().matching().Id, levelKey);
    gameplay.matchingEntity()->isNotDestroyableDuringGameplay(true);
    const GameInfoEntity* known = GetLevelInfo(contexts.gameInfo(), levelKey);
    if (known && gameplay.GetGroup(GameplayMatcher::LevelInfo()).count() == 0) {
        GameplayEntity& board = gameplay.CreateEntity();
        board.Put(known->levelInfo());
        board.isNotDestroyableDuringGameplay(true);
        board.isBreakTheBoardLevelOnMatchStart(IsBtb(contexts.breakTheBoard(), levelKey));
    }
    // The friends' table sets this as well, but the way back to a match doesn't lead past it.
    if (known && known->levelInfo().Invite) contexts.playWithFriends().isPlayWithFriend(true);
    contexts.gameFlow().ReplaceGameState(GameState::Gameplay);
    contexts.gameFlow().RemoveStartLevel();
}

/// Whoever has invited a friend waits at another.
static const std::initializer_list<PopupAlias> searchPopups{MultiplayerPopup::Matching, MultiplayerPopup::PvFMatching};

/// The search lasts as long as its popup, and the match begins when that has gone.
static void MatchingPopupFeature(ecs::Feature& popup, Contexts& contexts) {
    MatchingContext& matching = contexts.matching();

    OnPopupOpened(popup, "HandleMatchingPopupOpenedSystem", contexts, searchPopups, [&] {
        if (!IsInState(matching, MatchingState::OpenMatchingPopup)) return;
        ReadyToNextStep(matching);
        GameInfoContext& gameInfo = contexts.gameInfo();
        if (gameInfo.hasConfig() && gameInfo.config().Config->Opponent &&
            !contexts.playWithFriends().isPlayWithFriend())
            StartTimer(contexts.timers(), TimerName::Matching, {gameInfo.config().Config->Opponent->TimerDelay});
    });
    // Without it nobody could end the search: it was closed with all others, or couldn't be loaded.
    OnPopupClosed(popup, "EndWithMatchingPopupSystem", contexts, searchPopups, [&] {
        const auto isThere = [&](PopupAlias alias) { return IsShowingNowOrPending(contexts.popup(), alias); };
        if (IsSearching(matching) && std::ranges::none_of(searchPopups, isThere)) GiveUp(contexts);
    });
    OnMatchingState(popup, "CloseMatchingPopupSystem", contexts, MatchingState::Active, [&] {
        for (const PopupAlias alias : searchPopups) ClosePopup(contexts.popup(), alias);
    });
    OnPopupClosed(popup, "OpenGameplaySystem", contexts, searchPopups, [&] {
        if (IsInState(matching, MatchingState::Active) && matching.hasMatching() && contexts.gameFlow().hasStartLevel())
            EnterMatch(contexts);
    });
}

/// The server finds nobody, or the player doesn't want to wait any longer.
static void EndSearchFeature(ecs::Feature& end, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    MatchingContext& matching = contexts.matching();
    auto& patience = end.Keep<engine::Subscription>();

    // Before the player has asked it concerns the last search, and once the match runs this one is over.
    end.On("MatchingFailedSystem", contexts.backend(), {BackendMatcher::MatchingFailed()}, [&] {
        if (!IsSearching(matching) || IsInState(matching, MatchingState::OpenMatchingPopup)) return;
        Log().Warning("MatchingHub.Matching: MatchingFailed");
        Fail(contexts);
    });
    // Into a match that makes no sense there is no way.
    auto& nonsense = end.Keep<engine::Subscription>();
    end.AtStart("UnreadableMatchSystem", [&] {
        nonsense = contexts.dI().signalRManager()->matchingHub.OnNonsense([&](const std::string& method) {
            if (method != "MatchingFound" || !IsSearching(matching)) return;
            GiveUp(contexts);
            ShowFailureBubble(contexts.popup());
        });
    });
    // What has been asked too early is told as soon as the server searches.
    end.On("MatchingCloseSystem", contexts.input(), {InputMatcher::MatchingClose()}, [&] {
        if (!matching.hasMatchingFlow() || matching.matchingFlow().CurrentState > MatchingState::FindingOpponent)
            return;
        gameInfo.isTryingFinishMatching(true);
        if (IsInState(matching, MatchingState::FindingOpponent)) TryFinish(contexts);
        patience = engine::Stage::current().After(CloseTime, [&] {
            if (gameInfo.isTryingFinishMatching()) GiveUp(contexts);
        });
    });
    // Who learns the game can't leave the search.
    const auto showButton = [&] {
        gameInfo.isMatchingCloseButtonEnabled(IsMatchingCloseButtonFeatureOn(gameInfo) &&
                                              !IsGameplayFtueRunning(contexts.ftue()));
    };
    end.On("MatchingCloseButtonSystem", gameInfo, {GameInfoMatcher::Config()}, showButton);
    end.On("MatchingCloseButtonSystem", contexts.ftue(), {FtueMatcher::GameplayFtue()}, showButton);
}

static void SendStart(Contexts& contexts) {
    if (!contexts.gameFlow().hasStartLevel()) return Fail(contexts);
    BackendContext& backend = contexts.backend();
    ForgetFoundMatches(backend);
    const StartLevelComponent& start = contexts.gameFlow().startLevel();
    if (start.IsChallenge)
        CallAndHear<StartAcknowledged>(backend, matchinghub::Method::StartEventMatching,
                                       StartMatchingChallengeInfo{start.ChallengeId, start.BenchmarkId});
    else
        CallAndHear<StartAcknowledged>(
            backend, matchinghub::Method::StartMatching,
            StartMatchingInfo{.Force = true, .LocationId = start.LevelKey, .CouponId = start.CouponId});
}

static void StartSearchFeature(ecs::Feature& start, Contexts& contexts) {
    MatchingContext& matching = contexts.matching();

    OnTimer(start, "MatchingOpponentAvatarTimerCompletedSystem", contexts, TimerName::OpponentAvatar, [&] {
        if (IsInState(matching, MatchingState::MatchingReceived)) ReadyToNextStep(matching);
    });
    OnPopupClosed(start, "OpenWaitingPopupOnMatchingPopupCloseSystem", contexts, searchPopups, [&] {
        if (matching.hasMatching()) ShowWaiting(contexts.popup(), true, {}, "Waiting for opponent...");
    });
    OnMatchingState(start, "SendStartMatchingRequestSystem", contexts, MatchingState::SendMatchingRequest, [&] {
        if (!contexts.playWithFriends().isPlayWithFriend()) SendStart(contexts);
    });
    start.On("StartRefusedSystem", contexts.backend(), {BackendMatcher::ReadyToDestroy()},
             [&](const BackendEntity& call) {
                 if (IsStartOfSearch(call) && !call.hasResponseData() &&
                     IsInState(matching, MatchingState::SendMatchingRequest))
                     Fail(contexts);
             });
    GoOnWhenHeard<StartAcknowledged>(start, "HandleStartMatchingAcknowledgeSystem", contexts,
                                     MatchingState::SendMatchingRequest);
}

static const MatchingFoundComponent& FoundMatch(Contexts& contexts) {
    return contexts.backend().GetGroup(BackendMatcher::MatchingFound()).single()->matchingFound();
}

static void Connect(Contexts& contexts) {
    const auto onConnected = [&] {
        static const Logger logger("game::ConnectToGameplayServerSystem");
        logger.Info("GameServerConnected");
        contexts.gameInfo().isSrGameplayConnect(true);
        if (IsInState(contexts.matching(), MatchingState::ConnectToGameplay)) ReadyToNextStep(contexts.matching());
    };
    contexts.dI().signalRManager()->GameplayConnect(onConnected, FoundMatch(contexts).GameServerUrl);
}

static void GoToOpponentFeature(ecs::Feature& found, Contexts& contexts) {
    OnMatchingState(found, "UpdateOpponentDataOnMatchingFoundSystem", contexts, MatchingState::MatchingReceived, [&] {
        OpponentData(contexts.gameInfo())->ReplacePlayerData(FoundMatch(contexts).Opponent);
        StartTimer(contexts.timers(), TimerName::OpponentAvatar, TimeSpan::FromSeconds(ShowOpponentTime));
    });
    OnMatchingState(found, "ConnectToGameplayServerSystem", contexts, MatchingState::ConnectToGameplay,
                    [&] { Connect(contexts); });
}

/// However many have asked, it is one step.
static void EnterNextState(MatchingContext& matching) {
    for (MatchingEntity& request : matching.GetGroup(MatchingMatcher::ReadyToNextFlowStep()).entities())
        request.Destroy();
    MatchingState state = MatchingState::OpenMatchingPopup;
    if (matching.hasMatchingFlow())
        state = std::min(static_cast<MatchingState>(static_cast<int>(matching.matchingFlow().CurrentState) + 1),
                         MatchingState::Cleanup);
    matching.ReplaceMatchingFlow(state);
    Log().Info("Current Matching state: {0}", state);
}

/// The server itself gives up earlier on an opponent who doesn't come.
static void LeaveUnlessStarted(Contexts& contexts) {
    // A game that is being started anew has put its match away.
    if (contexts.gameplay().hasMatch() || IsIn(contexts.gameFlow(), GameState::ExitGame)) return;
    ShowWaiting(contexts.popup(), false);
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
}

/// Nobody is hurried while the welcome gift lies open.
static void AwaitStart(Contexts& contexts, engine::Subscription& limit) {
    limit = engine::Stage::current().After(75, [&] {
        if (IsShowingNow(contexts.popup(), LobbyPopup::CollectRewardPopup)) return AwaitStart(contexts, limit);
        LeaveUnlessStarted(contexts);
    });
}

static engine::Subscription LimitOf(MatchingState state, Contexts& contexts) {
    engine::Stage& stage = engine::Stage::current();
    // Whoever is led back to a match may have another popup open, and nothing is asked for before it closes.
    if (state == MatchingState::OpenMatchingPopup && contexts.gameFlow().isReturningToMatch()) return {};
    // A friend has a time limit of its own.
    if (state == MatchingState::FindingOpponent)
        return stage.After(300 + TimeForFriend(contexts).totalSeconds(), [&] { GiveUp(contexts); });
    if (state < MatchingState::Active) return stage.After(30, [&] { GiveUp(contexts); });
    return stage.After(5, [&] { ReadyToNextStep(contexts.matching()); });
}

static void MatchingStatesFeature(ecs::Feature& states, Contexts& contexts) {
    MatchingContext& matching = contexts.matching();
    auto& limit = states.Keep<engine::Subscription>();

    states.On("MatchingFlowManageSystem", matching, {MatchingMatcher::ReadyToNextFlowStep()},
              [&] { EnterNextState(matching); });
    // No step lasts for ever: a server that keeps silent doesn't keep the player from the next match.
    states.On("MatchingTimeLimitSystem", matching, {AddedOrRemoved(MatchingMatcher::MatchingFlow())}, [&] {
        limit.End();
        if (IsInState(matching, MatchingState::Active))
            AwaitStart(contexts, limit);
        else if (matching.hasMatchingFlow())
            limit = LimitOf(matching.matchingFlow().CurrentState, contexts);
    });
}

/// A match that came before anybody looked for one has waited. Whoever is on the way to another stays with that.
static void TakeNewestMatch(Contexts& contexts) {
    MatchingContext& matching = contexts.matching();
    const auto all = contexts.backend().GetGroup(BackendMatcher::MatchingFound()).entities();
    if (matching.hasMatching()) {
        for (BackendEntity& found : all)
            if (found.matchingFound().MatchingId != matching.matching().Id) found.Destroy();
        return;
    }
    if (all.size() == 0 || !IsInState(matching, MatchingState::FindingOpponent)) return;
    contexts.gameInfo().isTryingFinishMatching(false);
    for (const TimerName timer : {TimerName::Matching, TimerName::MatchingTimeOut})
        CancelTimer(contexts.timers(), timer);
    BackendEntity& newest = all[all.size() - 1];
    for (BackendEntity& found : all)
        if (&found != &newest) found.Destroy();
    matching.ReplaceMatching(newest.matchingFound().MatchingId, contexts.gameFlow().startLevel().LevelKey);
    ReadyToNextStep(matching);
}

static void FindingOpponentFeature(ecs::Feature& search, Contexts& contexts) {
    OnMatchingState(search, "CloseEarlySystem", contexts, MatchingState::FindingOpponent, [&] {
        if (contexts.gameInfo().isTryingFinishMatching()) TryFinish(contexts);
    });
    search.EachFrame("MatchingFoundSystem", [&] { TakeNewestMatch(contexts); });
}

FeatureRules RestartMatchingFeature, OnGameplayLoadResourcesFeature, PlayWithFriendsFeature, LeaveMatchFeature,
    OpenMatchingPopupFeature;

/// Finds an opponent, opens the match and, when it is left, goes back to where another can be searched for: the states
/// of MatchingFlow, one after the other.
void MatchingFeature(ecs::Feature& features, Contexts& contexts) {
    AddFeatures(features, contexts,
                {MatchingPopupFeature, RestartMatchingFeature, EndSearchFeature, OnGameplayLoadResourcesFeature,
                 PlayWithFriendsFeature, StartSearchFeature, LeaveMatchFeature, GoToOpponentFeature,
                 MatchingStatesFeature, OpenMatchingPopupFeature, FindingOpponentFeature});
}

}  // namespace game
