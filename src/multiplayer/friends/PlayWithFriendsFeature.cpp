/*
 * Leads a match with a friend from the table over the invitation to the meeting, and back to the
 * table if nobody comes. Two things in the PlayWithFriends context steer it: the flag that the
 * mode is on, and a matching state that says what the player has chosen. Popups set the state, and
 * rules here react to it by asking for an invitation or starting the common matching flow, whose
 * steps are then filled in for friends. Every way back ends in the same input, OpenPvFPregame, and
 * opening the table's popup resets the mode completely.
 */
#include <limits>

#include "app/Features.h"
#include "app/Timers.h"
#include "backend/http/IRequestManager.h"
#include "backend/hubs/HubCalls.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/ExtraArgs.h"
#include "backend/records/InvitationPopupInfo.h"
#include "backend/records/MatchingStartDataTO.h"
#include "backend/records/StartMatchingInfo.h"
#include "backend/requests/GetPvFInvitationSettingsRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "gameflow/CanPay.h"
#include "gameflow/GameStates.h"
#include "gameflow/MatchingFlow.h"
#include "gameinfo/FeatureSwitches.h"
#include "multiplayer/friends/Friends.h"
#include "popups/Bubbles.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

bool IsInMatchingState(PlayWithFriendsContext& friends, PvFMatchingState state) {
    // Having no state at all is different from being in None: this is false for every state, None
    // included, once the mode has been switched off.
    return friends.hasPvFMatchingState() && friends.pvFMatchingState().Value == state;
}

std::string InviteCode(PlayWithFriendsContext& friends) {
    // The code lies on the same entity as the matching state, so without a state there is no code
    // to find.
    const PlayWithFriendsEntity* state = friends.pvFMatchingStateEntity();
    return state && state->hasMatchingInviteCode() ? state->matchingInviteCode().Value : "";
}

TimeSpan TimeForFriend(Contexts& contexts) {
    const ConfigSignature* config = FindConfig(contexts.gameInfo());
    // Any missing part gives zero, so a caller can't tell a missing config from a match with
    // strangers.
    if (!config || !config->ExtraArgs || !contexts.playWithFriends().isPlayWithFriend()) return {};
    return TimeSpan::FromSeconds(config->ExtraArgs->PvFMatchingTimeOut);
}

/// A rule for when the player has chosen to invite, to look at an invitation or to join.
static void OnFriendState(ecs::Feature& feature, std::string name, Contexts& contexts, PvFMatchingState state,
                          std::function<void()> handler) {
    feature.On(std::move(name), contexts.playWithFriends(), {PlayWithFriendsMatcher::PvFMatchingState()},
               [state, handler = std::move(handler)](const PlayWithFriendsEntity& friends) {
                   // The rule runs for every new state, so the one it was registered for is picked
                   // out here.
                   if (friends.pvFMatchingState().Value == state) handler();
               });
}

static void OpenTable(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // A level that is already starting must not be replaced. Whoever wants the table in spite of
    // it has to remove StartLevel first, as ReturnToTable does.
    if (!IsPlayWithFriendsFeatureOn(contexts.gameInfo()) || gameFlow.hasStartLevel()) return;
    for (const GameInfoEntity& board : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities())
        if (board.levelInfo().Invite) {
            // The first board marked with Invite is taken, and any further ones are ignored.
            gameFlow.Put(StartLevelComponent{.LevelKey = board.levelInfo().Index, .NeedBoardDescriptionPopup = true});
            return;
        }
    Log().Error("Invite entity wasn't found");
}

static void SwitchModeOff(PlayWithFriendsContext& friends) {
    friends.isPlayWithFriend(false);
    friends.isPvFMatchingFailed(false);
    // The state may already be gone, as this is also called on every return to the lobby and
    // before a new attempt.
    if (friends.hasPvFMatchingState()) friends.RemovePvFMatchingState();
}

/// The friends' table is a board of its own, with a popup in place of the card.
static void TableFeature(ecs::Feature& table, Contexts& contexts) {
    PlayWithFriendsContext& friends = contexts.playWithFriends();
    GameFlowContext& gameFlow = contexts.gameFlow();

    // The news of the launch may lead here before they are over.
    auto& isWaitingForLaunch = table.Keep<bool>();
    const auto openWhenLaunched = [&] {
        // The wish is remembered while the launch runs and cleared as soon as the table is opened,
        // so one function serves both the click and the end of the launch.
        isWaitingForLaunch = gameFlow.isAppLaunchInProgress();
        if (!isWaitingForLaunch) OpenTable(contexts);
    };
    table.On("PvFStartLevelSystem", contexts.input(), {InputMatcher::OpenPvFPregame()}, openWhenLaunched);
    table.On("PvFStartLevelSystem", gameFlow, {Removed(GameFlowMatcher::AppLaunchInProgress())},
             [=, &isWaitingForLaunch] {
                 // Without this test the table would open after each launch, even if nobody had
                 // asked for it.
                 if (isWaitingForLaunch) openWhenLaunched();
             });
    OnPopupOpened(table, "PvFModeOnWhenPregameOpenedSystem", contexts, {MultiplayerPopup::PvFBoardDescriptionPopup},
                  [&] {
                      ShowWaiting(contexts.popup(), false);
                      // No code of an earlier attempt is left.
                      SwitchModeOff(friends);
                      // The mode goes on only after the old one has been cleared, since clearing
                      // would take the flag and the state away again. Rules that react to the
                      // removed flag have to check whether it is back.
                      friends.isPlayWithFriend(true);
                      friends.ReplacePvFMatchingState(PvFMatchingState::None);
                  });
    OnPopupClosed(table, "PvFModeOffWhenPregameCloseSystem", contexts, {MultiplayerPopup::PvFBoardDescriptionPopup},
                  [&] {
                      // None means that the player has chosen nothing and is simply leaving. The
                      // popup is also closed on the way to an invitation or to the waiting host;
                      // the state is then another one, and the mode has to survive.
                      if (IsInMatchingState(friends, PvFMatchingState::None)) SwitchModeOff(friends);
                  });
    table.On("PvFModeOffWhenMatchingFinishedSystem", gameFlow, {GameFlowMatcher::GameState()}, [&] {
        // The way back to the lobby ends the mode whatever the matching state is, since by then
        // the table's popup has long been closed and can't end it.
        if (IsInLobbyExtended(gameFlow)) SwitchModeOff(friends);
    });
}

static void ShowInvitation(Contexts& contexts, const InvitationPopupInfo& invitation) {
    // Back in None, the player can try again, and closing the table switches the mode off as
    // usual.
    const auto stay = [&] { contexts.playWithFriends().ReplacePvFMatchingState(PvFMatchingState::None); };
    if (!invitation.ErrorMessage.empty()) {
        ShowInfoBubble(contexts.popup(), invitation.ErrorMessage);
        return stay();
    }
    // The stake is checked before the invitation is shown, so nobody is asked to join a match they
    // can't pay for.
    if (!CanPay(contexts, invitation.MinBet, OutOfCoinsCaseEnum::PWFPregame)) return stay();
    // The settings are added only if a popup was really created, as OpenPopup can return null.
    if (PopupEntity* popup = OpenPopup(contexts.popup(), MultiplayerPopup::PvFInvitationPopup))
        popup->AddInvitationPopupSettings(invitation.Nickname, invitation.OpponentAvatarUrl, invitation.MinBet,
                                          invitation.SecondsPerMove, invitation.Level);
    // The matching state is still the one for showing an invitation here, so closing the table
    // doesn't end the mode.
    ClosePopup(contexts.popup(), MultiplayerPopup::PvFBoardDescriptionPopup);
}

static void AskForInvitation(Contexts& contexts) {
    const std::string code = InviteCode(contexts.playWithFriends());
    if (code.empty()) {
        ShowInfoBubble(contexts.popup(), "Invitation code is empty");
        return contexts.playWithFriends().ReplacePvFMatchingState(PvFMatchingState::None);
    }
    // From here on each way out has to take the waiting sign down again: fail does it, and so does
    // the answer.
    ShowWaiting(contexts.popup(), true);
    // The callbacks below hold a copy of this lambda, because the answer comes after this function
    // has returned.
    const auto fail = [&](const std::string& reason) {
        static const Logger logger("game::PvFGetInvitationPopupInfoSystem");
        logger.Error("GetPvFInvitationSettingsRequest error: {0}", reason);
        ShowWaiting(contexts.popup(), false);
        ShowFailureBubble(contexts.popup());
        contexts.playWithFriends().ReplacePvFMatchingState(PvFMatchingState::None);
    };
    const auto onAnswer = [&, fail](const Request<GetPvFInvitationSettingsRequest>& answered) {
        // A refusal may say why.
        if (answered.isRefused() && answered.Response.ErrorMessage.empty()) return fail(answered.Status.Message);
        ShowWaiting(contexts.popup(), false);
        ShowInvitation(contexts, answered.Response);
    };
    // The field has room for more than a code can be; then the server knows of none.
    const std::int64_t number = std::min<std::int64_t>(std::stoll(code), std::numeric_limits<int>::max());
    // The number is already limited to the largest int, so the cast can't wrap round to some other
    // code: 99999999999 is sent as 2147483647.
    const GetPvFInvitationSettingsRequest request{.InviteCode = static_cast<int>(number)};
    contexts.dI()
        .requestManager()
        ->Send(request)
        .Timeout(SecondsToWait)(onAnswer, [fail](std::exception_ptr failure) { fail(engine::WhatOf(failure)); })
        .Forget();
}

static void ReturnToTable(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // OpenTable does nothing while there is a StartLevel, so it has to go before the table is
    // asked for again.
    if (gameFlow.hasStartLevel()) gameFlow.RemoveStartLevel();
    ClosePopup(contexts.popup(), MultiplayerPopup::PvFInvitationPopup);
    if (IsInLobbyExtended(gameFlow)) gameFlow.ReplaceGameplayResourcesState(ResourceState::Clean);
    // Asking through the input and not calling OpenTable keeps the wait for a running launch in
    // force.
    contexts.input().CreateEntity().isOpenPvFPregame(true);
}

/// Whoever has a code sees first what it is for.
static void InvitationFeature(ecs::Feature& invitation, Contexts& contexts) {
    OnFriendState(invitation, "PvFGetInvitationPopupInfoSystem", contexts,
                  PvFMatchingState::ShowInvitationSettingsPopup, [&] { AskForInvitation(contexts); });
    invitation.On("PvFReturnToPregameAfterInvitationSystem", contexts.input(), {InputMatcher::ReturnToPvFPregame()},
                  [&] { ReturnToTable(contexts); });
}

static void SendStart(Contexts& contexts) {
    PlayWithFriendsContext& friends = contexts.playWithFriends();
    ForgetFoundMatches(contexts.backend());
    // The caller must have made sure that there is a StartLevel, since it is read without a test.
    StartMatchingInfo wish{.Force = true, .LocationId = contexts.gameFlow().startLevel().LevelKey};
    // Only a guest sends a code. A host has none yet and receives it with the answer.
    if (IsInMatchingState(friends, PvFMatchingState::Join)) wish.InviteCode = InviteCode(friends);
    // One selected bet is expected; with several the last one would win, and with none the field
    // stays as it is. The same goes for the timer below.
    for (const PlayWithFriendsEntity& bet : friends.GetGroup(PlayWithFriendsMatcher::SelectedBet()).entities())
        wish.BetId = std::to_string(bet.betSettings().BetId);
    for (const PlayWithFriendsEntity& timer : friends.GetGroup(PlayWithFriendsMatcher::SelectedTimer()).entities())
        wish.TimerId = std::to_string(timer.timerSettings().TimerId);
    MakeCall<MatchingStartDataTO>(contexts.backend(), matchinghub::Method::StartPvFMatching, wish);
}

static void Wait(Contexts& contexts, int code) {
    // The state's entity is used without a test, so this may be called only while there is a
    // matching state; OnStarted has just checked for Invite.
    contexts.playWithFriends().pvFMatchingStateEntity()->ReplaceMatchingInviteCode(std::to_string(code));
    StartTimer(contexts.timers(), TimerName::PvFMatching, TimeForFriend(contexts));
}

static void OnStarted(Contexts& contexts, const MatchingStartDataTO& answer) {
    // The answer may come after the player has given up. Going on then would push a flow that is
    // already at another step.
    if (!IsInState(contexts.matching(), MatchingState::SendMatchingRequest)) return;
    if (!answer.Error.empty()) {
        ShowInfoBubble(contexts.popup(), answer.Error);
        // The failure is raised as an event, so it is handled like any other failed matching, and
        // the flow is not moved on from here.
        CreateEvent(contexts.backend()).isMatchingFailed(true);
        return;
    }
    // The code and the timer have to be in place before the flow moves on. A guest needs neither
    // and goes on directly.
    if (IsInMatchingState(contexts.playWithFriends(), PvFMatchingState::Invite)) Wait(contexts, answer.InviteCode);
    ReadyToNextStep(contexts.matching());
}

/// Takes the place of the search: the host waits with a code in hand, the guest is expected.
static void MeetingFeature(ecs::Feature& meeting, Contexts& contexts) {
    PlayWithFriendsContext& friends = contexts.playWithFriends();

    for (const PvFMatchingState state : {PvFMatchingState::Join, PvFMatchingState::Invite})
        OnFriendState(meeting, "PvFInitiateMatchingSystem", contexts, state,
                      [&] { InitiateMatchingFlow(contexts.matching()); });
    OnMatchingState(meeting, "PvFOpenMatchingPopupSystem", contexts, MatchingState::OpenMatchingPopup, [&] {
        // Strangers pass through the same matching steps, so what is particular to friends has to
        // test the mode first.
        if (!friends.isPlayWithFriend()) return;
        const bool isHost = IsInMatchingState(friends, PvFMatchingState::Invite);
        // Each side comes from a different popup: the host from the table, the guest from the
        // invitation.
        ClosePopup(contexts.popup(),
                   isHost ? MultiplayerPopup::PvFBoardDescriptionPopup : MultiplayerPopup::PvFInvitationPopup);
        OpenPopup(contexts.popup(), isHost ? MultiplayerPopup::PvFMatching : MultiplayerPopup::Matching);
    });
    OnMatchingState(meeting, "SendStartPvFMatchingRequestSystem", contexts, MatchingState::SendMatchingRequest, [&] {
        // SendStart reads the StartLevel without a test, so its presence is checked here.
        if (friends.isPlayWithFriend() && contexts.gameFlow().hasStartLevel()) SendStart(contexts);
    });
    meeting.On("PvFHandleStartMatchingSystem", contexts.backend(), {BackendMatcher::ResponseData()},
               [&](BackendEntity& call) {
                   const auto* answer = ResponseOf<MatchingStartDataTO>(call);
                   // Answers to other calls give null and are left alone for whoever expects them.
                   if (!answer) return;
                   OnStarted(contexts, *answer);
                   // The call is used up even if OnStarted ignored it for coming too late;
                   // otherwise it would remain among the backend's entities.
                   call.isReadyToDestroy(true);
               });
    // The guest is at the table, and may be a host next time.
    OnMatchingState(meeting, "PvFJoinedSystem", contexts, MatchingState::Active, [&] {
        // The state has to leave Join, so that a later choice is a real change and no old code is
        // sent with it. A host keeps Invite.
        if (IsInMatchingState(friends, PvFMatchingState::Join)) friends.ReplacePvFMatchingState(PvFMatchingState::None);
    });
}

/// A host doesn't wait for ever, and whoever has waited in vain is back at the table.
static void EndOfWaitFeature(ecs::Feature& end, Contexts& contexts) {
    // Found or failed, the waiting is over, and a timer still running would close a match that has
    // begun.
    end.On("CancelPvFMatchingTimerWhenFoundSystem", contexts.backend(),
           {BackendMatcher::MatchingFound(), BackendMatcher::MatchingFailed()},
           [&] { CancelTimer(contexts.timers(), TimerName::PvFMatching); });
    OnTimer(end, "CompletePvFMatchingWhenTimerEndSystem", contexts, TimerName::PvFMatching, [&] {
        ShowInfoBubble(contexts.popup(), "Nobody has come yet");
        // The running matching is closed by the same input that others can use, and the timer
        // itself doesn't touch the flow.
        contexts.input().CreateEntity().isMatchingClose(true);
    });
    end.On("PvFOpenPregameWhenMatchingFailedSystem", contexts.playWithFriends(),
           {PlayWithFriendsMatcher::PvFMatchingFailed()}, [&] {
               // The failed flag can be set without a failure event from the backend, so the timer
               // is stopped here as well.
               CancelTimer(contexts.timers(), TimerName::PvFMatching);
               // With an expired session there is nothing to go back to, so the table isn't opened
               // again.
               if (!contexts.gameFlow().hasSessionExpired()) contexts.input().CreateEntity().isOpenPvFPregame(true);
           });
}

FeatureRules PvFSettingsFeature;

void PlayWithFriendsFeature(ecs::Feature& features, Contexts& contexts) {
    AddFeatures(features, contexts,
                {TableFeature, PvFSettingsFeature, InvitationFeature, MeetingFeature, EndOfWaitFeature});
}

}  // namespace game
