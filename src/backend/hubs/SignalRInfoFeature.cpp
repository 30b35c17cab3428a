/*
 * Translates what the hubs tell into entities and components that the game's systems react to.
 * Systems run at the start subscribe to match, matching and connection messages and gather the
 * subscriptions in one list kept by the feature, while the configuration sets off the lobby's
 * connection. Passing news becomes an event for one frame; a found match and a match's end are
 * plain entities that stay until dealt with. Changes of a connection go through OnConnection,
 * which leads to popups, the session's state and an error report.
 */
#include <algorithm>

#include "app/Features.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/reports/ReportEvent.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "contexts/VirtualItems.h"
#include "gameflow/MatchingFlow.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Turns.h"
#include "popups/CommonPopups.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

/// Unix milliseconds that can be reckoned with, whatever the server says.
static std::int64_t Moment(std::int64_t milliseconds) {
    constexpr std::int64_t latest = 253'402'300'800'000;  // the year 10,000
    // A time of -5 becomes 0 and one past the limit becomes the limit, so sums of such times stay
    // far from overflow.
    return std::clamp<std::int64_t>(milliseconds, 0, latest);
}

static GameplayPlayerType PlayerOf(std::int64_t userId, Contexts& contexts) {
    return GetPlayerType(contexts.gameInfo(), userId);
}

static void OnMatchStarted(const MatchStartInfo& match, Contexts& contexts) {
    const BoardState& board = match.BoardState;
    CreateEvent(contexts.backend())
        .Put(OnMatchStartComponent{.MatchId = match.MatchId,
                                   .BarPlayer = board.BarPlayer,
                                   .OffPlayer = board.OffPlayer,
                                   .BarOpponent = board.BarOpponent,
                                   .OffOpponent = board.OffOpponent,
                                   .Points = board.Points,
                                   .Color = match.Color,
                                   .IsFree = match.IsFree});
}

static void OnRollDice(const DiceInfo& dice, Contexts& contexts) {
    // Anything that is no roll is dropped whole: neither the items nor the dice are passed on.
    if (!IsRoll(dice.Dices)) return;
    const GameplayPlayerType player = PlayerOf(dice.UserId, contexts);
    // Replaced with each roll, so items of an earlier one don't stick to this one, and done before
    // the event, so whoever reacts to the dice finds them.
    contexts.virtualItems().ReplaceRollVirtualItemsUsed(dice.ItemIds, player);
    CreateEvent(contexts.backend()).AddDiceRolled(player, dice.Dices);
}

// An accepted double becomes an event with the new stake and its owner; a declined one changes the
// match itself. Other states, and a refusal while there is no match, do nothing.
static void OnDoubleResponse(const DoubleAnswerResponse& answer, Contexts& contexts) {
    static const Logger logger("game::GameplayHubHandleSystem");
    if (answer.State == DoubleState::Accept) {
        const GameplayPlayerType owner = PlayerOf(answer.DoubleOwner, contexts);
        if (owner == GameplayPlayerType::None)
            return logger.Error("OnDoubleResponse>> Owner is null. Received '{0}'", answer.DoubleOwner);
        CreateEvent(contexts.backend())
            .AddOnDoubleinfoResponse(static_cast<int>(answer.DoubleStep), answer.CurBet, owner);
    } else if (answer.State == DoubleState::Decline && contexts.gameplay().hasMatch()) {
        MatchComponent match = contexts.gameplay().match();
        // A repeated refusal ends here, so the match isn't put a second time.
        if (match.Status == MatchStatus::OpponentDeclineDoubleOffer) return;
        match.Status = MatchStatus::OpponentDeclineDoubleOffer;
        contexts.gameplay().Put(match);
    }
}

/// Stays until the end of the match has been shown.
static void OnMatchEnded(const MatchEndInfo& end, Contexts& contexts) {
    // Made without CreateEvent, whose ReadyToDestroy mark would remove the result after a frame.
    contexts.backend().CreateEntity().Put(MatchEndedComponent{.WinnerId = end.WinnerId,
                                                              .Coins = end.Coins,
                                                              .Tips = end.Tips,
                                                              .PlayerScore = end.PlayerScore,
                                                              .OpponentScore = end.OpponentScore,
                                                              .Xp = end.Xp,
                                                              .CanRematch = end.CanRematch,
                                                              .QuestsCollectAvailable = end.QuestsCollectAvailable,
                                                              .WinType = end.WinType,
                                                              .EndReason = end.EndReason});
}

// The handlers keep references to contexts, which therefore has to outlive the subscriptions
// gathered in heard.
static void ListenToMatch(GameplayHub& hub, engine::Subscriptions& heard, Contexts& contexts) {
    // Handlers take this helper by value, since it is a local that ends with the function; inside
    // it refers to contexts, which lives on.
    const auto event = [&]() -> BackendEntity& { return CreateEvent(contexts.backend()); };
    heard += hub.OnMatchStarted([&](const MatchStartInfo& match) { OnMatchStarted(match, contexts); });
    heard += hub.OnTurnStarted([event](const TurnStartInfo& turn) {
        // Both times pass through Moment, so a timeout of -1 arrives as 0.
        event().AddOnTurnStart(Moment(turn.TimestampMs), turn.UserId, Moment(turn.TimeoutMs));
    });
    heard += hub.OnRollDice([&](const DiceInfo& dice) { OnRollDice(dice, contexts); });
    heard += hub.OnOpponentMove([event](const MoveInfo& move) { event().AddOnOpponentMove(move.Moves, move.Board); });
    heard += hub.OnPass([event](const PreviewMoveInfo& move) { event().AddOpponentPass(move.Passes); });
    heard += hub.OnUndo([event](const PreviewMoveInfo& move) { event().AddOpponentUndo(move.Passes); });
    heard +=
        hub.OnCanDouble([event](const DoubleInfo& info) { event().AddGameplayCanDouble(info.CanDouble, info.Prompt); });
    heard += hub.OnDoubleRequest(
        [event](const DoubleRequestInfo& request) { event().AddOnDoubleOfferReceived(request.CanBeaver); });
    heard += hub.OnDoubleResponse([&](const DoubleAnswerResponse& answer) { OnDoubleResponse(answer, contexts); });
    heard += hub.OnBeginMatchEnd([event](const engine::Unit&) { event().isBeginMatchEnd(true); });
    heard += hub.OnMatchEnded([&](const MatchEndInfo& end) { OnMatchEnded(end, contexts); });
    heard += hub.OnOpponentLeft([event](const engine::Unit&) { event().isOnOpponentLeft(true); });
    heard += hub.OnPlayAgain([event](const engine::Unit&) { event().isPlayAgainReceived(true); });
    // Used and unused items become entities of the virtualItems context, not events: they get no
    // ReadyToDestroy mark here.
    heard += hub.OnUsedVirtualItem([&](const VirtualItemUsageInfo& use) {
        contexts.virtualItems().CreateEntity().AddUseSended(use.ItemId, PlayerOf(use.UserId, contexts));
    });
    heard += hub.OnUnusedVirtualItem([&](const VirtualItemUsageInfo& use) {
        contexts.virtualItems().CreateEntity().AddReceiveUnUsed(use.ItemId, PlayerOf(use.UserId, contexts));
    });
}

/// A match stays until somebody has dealt with it.
static void ListenToMatching(SignalrManager& hubs, engine::Subscriptions& heard, Contexts& contexts) {
    BackendContext& backend = contexts.backend();
    heard +=
        hubs.matchingHub.OnMatchingFailed([&](const engine::Unit&) { CreateEvent(backend).isMatchingFailed(true); });
    heard += hubs.matchingHub.OnMatchingFound([&](const MatchingInfo& match) {
        // The opponent is copied into a shared object, as the entity stays after the message it
        // came with is gone.
        backend.CreateEntity().AddMatchingFound(match.MatchingId, std::make_shared<PlayerData>(match.Opponent),
                                                match.GameServerUrl);
        PlayWithFriendsContext& friends = contexts.playWithFriends();
        // A match without settings removes those of an earlier match, which would otherwise be
        // taken for its own.
        if (match.Settings)
            friends.ReplaceMatchSettings(match.Settings->MinBet, match.Settings->MaxBet,
                                         match.Settings->SecondsPerMove);
        else if (friends.hasMatchSettings())
            friends.RemoveMatchSettings();
    });
}

/// Closes "Connection lost" once the lobby's connection is back, and in a match that of the match, too.
static void HideConnectionLost(Contexts& contexts) {
    const SignalrManager& hubs = *contexts.dI().signalRManager();
    // The match's connection counts just during an active match: there, Closed keeps the popup
    // open even if the lobby is Connected. Outside a match its state is ignored. The states read
    // here are current, since the manager stores them before it tells.
    const bool isMatchLost = IsInState(contexts.matching(), MatchingState::Active) &&
                             hubs.GameplayConnectionState() == ConnectionState::Closed;
    if (!isMatchLost && hubs.ApiConnectionState() != ConnectionState::Closed) HideConnectionLostPopup(contexts.popup());
}

static void OnConnected(bool isApi, Contexts& contexts) {
    HideConnectionLost(contexts);
    GameInfoEntity& notice = contexts.gameInfo().CreateEntity();
    // Told for both connections, at the first success as well as after each return.
    notice.isConnectionRestored(true);
    notice.isReadyToDestroy(true);
    // Made again whenever the lobby's connection returns, not just the first time; a return of the
    // match's connection doesn't cause it.
    if (isApi) MakeSimpleCall(contexts.backend(), playerhub::Method::OnInitialized);
}

static void OnClosed(Contexts& contexts) {
    // Goes before the early return below, so the popup is closed even if the session has expired.
    ClosePopup(contexts.popup(), PlatformPopup::Reconnection);
    // The player knows why.
    if (contexts.gameFlow().hasSessionExpired()) return;
    // Asks about the lobby's connection, even if it was the match's that closed. A refused login
    // isn't tried again, so it ends the session instead of showing a lost connection.
    if (contexts.dI().signalRManager()->isSessionRefused())
        contexts.gameFlow().ReplaceSessionExpired(SessionExpiredType::NotAutorized);
    else
        OpenPopup(contexts.popup(), PlatformPopup::ConnectionLost);
}

static void OnConnection(const ConnectionInfo& connection, Contexts& contexts) {
    const GameState state = contexts.gameFlow().gameState().State;
    // While signing in or leaving, a change is dropped whole: no popup, no report, and
    // isSrApiConnect keeps its value.
    if (state == GameState::SignIn || state == GameState::ExitGame) return;
    static const Logger logger("game::SignalrReconnectionSystem");
    logger.Debug("OnSrConnectionHandle state: {0} type: {1}", connection.State, connection.Type);
    GameInfoContext& gameInfo = contexts.gameInfo();
    const bool isApi = connection.Type == SignalrConnectionType::PlayerApi;
    if (connection.State == ConnectionState::Connected)
        OnConnected(isApi, contexts);
    else if (connection.State == ConnectionState::Disconnected &&
             (gameInfo.isSrApiConnect() || gameInfo.isSrGameplayConnect()))
        ReportEvent(contexts.bI(), "Can't connect to server", "", ToText(connection.Type));
    // Has to follow the report above, which needs the old value: when the lobby goes from
    // Connected to Disconnected, the flag is still set there and is cleared here.
    if (isApi) gameInfo.isSrApiConnect(connection.State == ConnectionState::Connected);
    // A match would wait for its server for ever.
    const bool isNeeded = isApi || IsInState(contexts.matching(), MatchingState::Active);
    // Disconnect tells Closed as well; for a match's connection outside an active match that leads
    // to no popup.
    if (isNeeded && connection.State == ConnectionState::Closed) OnClosed(contexts);
}

/// Connects to the server's hubs once the configuration is there, and hands on what they tell of matches.
void SignalRInfoFeature(ecs::Feature& server, Contexts& contexts) {
    // Kept by the feature, because the systems below fill it by reference after this function has
    // returned.
    auto& heard = server.Keep<engine::Subscriptions>();
    // Looks up the manager at each use, so it has to exist when the systems run, not yet when they
    // are registered.
    const auto hubs = [&]() -> SignalrManager& { return *contexts.dI().signalRManager(); };

    OnConfig(server, "SignalRConnectionInfoSystem", contexts, [hubs](const ConfigSignature&) { hubs().ApiConnect(); });
    server.AtStart("GameplayHubHandleSystem", [&, hubs] { ListenToMatch(hubs().gameplayHub, heard, contexts); });
    server.AtStart("MatchingHubInputSystem", [&, hubs] { ListenToMatching(hubs(), heard, contexts); });
    server.AtStart("SignalrReconnectionSystem", [&, hubs] {
        heard += hubs().ConnectionStatus([&](const ConnectionInfo& connection) { OnConnection(connection, contexts); });
    });
}

}  // namespace game
