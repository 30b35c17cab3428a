/*
 * Turns the end of a match into a stored MatchResult, and that into a popup, new counts and
 * requests to the server. HandleEnd decides what becomes of a MatchEnded event, and a second
 * result never replaces the first. Once MatchResult is there, the other rules know that the server
 * has spoken: they stop asking, waiting and showing the waiting popup. MissingWordFeature runs
 * beside this path, and takes the player to the lobby if the event doesn't come.
 */
#include <algorithm>
#include <charconv>

#include "app/Features.h"
#include "backend/http/IRequestManager.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/requests/GetRoomRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "economy/store/HeavyLoss.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameflow/MatchingFlow.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "popups/GamePopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/PopupTable.h"
#include "util/Logger.h"

namespace game {

static MatchStatus StatusOf(EndGameReason reason) {
    switch (reason) {
        case EndGameReason::ChoseToLose: return MatchStatus::Resign;
        case EndGameReason::Disconnected: return MatchStatus::Disconnect;
        case EndGameReason::GameClosed: return MatchStatus::GameClosed;
        case EndGameReason::MoveTimeOut: return MatchStatus::TimeOut;
        case EndGameReason::DeclineDoubleOffer: return MatchStatus::PlayerDeclineDoubleOffer;
        case EndGameReason::OpponentLeave: return MatchStatus::OpponentLeave;
        // Any other reason counts as an ordinary finish. That matters later: IsLastMoveBeingShown
        // holds the result back for Finished alone.
        default: return MatchStatus::Finished;
    }
}

/// Nobody wins a match that is called off.
static bool HasWinner(const MatchEndedComponent& end) {
    // A closed game goes the way of a result even without a winner's id.
    return end.WinnerId || end.EndReason == EndGameReason::GameClosed;
}

/// The purse will tell.
static void LeaveWithoutWinner(Contexts& contexts) {
    // This also runs when no end has arrived at all, so the message can name neither a winner nor
    // a sum.
    FinishMatchingFlow(contexts.matching());
    ReturnToLobby(contexts.gameFlow());
    contexts.gameInfo().isCoinsUpdate(true);
    ShowInfoModalPopup(contexts.popup(), "Your match is over. What you have won is in your purse.", "Match over", "OK");
}

static void Finish(GameplayContext& gameplay, const MatchEndedComponent& end) {
    // A status that was set before the server's word, such as Resign, is kept.
    if (MatchIs(gameplay, MatchStatus::Started)) {
        MatchComponent match = gameplay.match();
        match.Status = StatusOf(end.EndReason);
        gameplay.Put(match);
    }
    // MatchFinisherSystem reacts to the new status a frame later. The result is there by then, so
    // it returns early and doesn't open the waiting popup again.
    gameplay.Put(MatchResultComponent{.WinnerId = end.WinnerId,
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

static void HandleEnd(Contexts& contexts, const MatchEndedComponent& end) {
    // Closed in every case, even when the event itself is then ignored.
    ClosePopup(contexts.popup(), GamePopup::Waiting);
    // The order of the checks matters: a player who has left gets neither a result nor a trip to
    // the lobby, and a second result is logged before it can overwrite the first.
    if (HasPlayerLeft(contexts))
        Log().Info("The player has left before the end.");
    else if (contexts.gameplay().hasMatchResult())
        Log().Error("Match result already exists. Number of results received: {0}",
                    contexts.backend().GetGroup(BackendMatcher::MatchEnded()).count());
    else if (HasWinner(end))
        Finish(contexts.gameplay(), end);
    else
        LeaveWithoutWinner(contexts);
}

static bool IsLastMoveBeingShown(GameplayContext& gameplay) {
    // While the opponent's final move can still be completed, the result has to wait. Ends by
    // resignation, time or departure have another status and don't wait.
    return MatchIs(gameplay, MatchStatus::Finished) && IsMoveBy(gameplay, GameplayPlayerType::Opponent) &&
           gameplay.isOpponentMoveCanBeCompleted();
}

static void CloseLesserPopups(PopupContext& popups) {
    // Runs before the result is opened, so the result popup can't be among those closed. Popups of
    // high priority stay.
    for (PopupEntity& popup : popups.GetGroup(PopupMatcher::PopupRequest()).entities())
        if (popup.popupRequest().Show && GetOverridedPopupOrderInfo(popup).Priority < Priority::High)
            ReplacePopupRequest(popup, popup.popupRequest().Alias, false);
}

/// Until the server tells its own figures.
static void Count(Contexts& contexts, bool hasWon) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    if (hasWon)
        gameInfo.ReplaceNumberOfVictories((gameInfo.hasNumberOfVictories() ? gameInfo.numberOfVictories().Value : 0) +
                                          1);
    // Without a profile there is nothing more to count; the victories above are kept in the game
    // info.
    if (!IsPlayerProfileExist(contexts.playerData())) return;
    PlayerDataEntity& profile = PlayerProfile(contexts.playerData());
    // A missing figure counts as 0, so the first win gives 1.
    if (hasWon)
        profile.ReplaceWins((profile.hasWins() ? profile.wins().Value : 0) + 1);
    else
        profile.ReplaceLosses((profile.hasLosses() ? profile.losses().Value : 0) + 1);
}

static void OpenResultPopup(Contexts& contexts, bool hasWon) {
    GameplayContext& gameplay = contexts.gameplay();
    const MatchResultComponent& result = gameplay.matchResult();
    PopupEntity* popup = OpenPopup(contexts.popup(), hasWon ? MatchPopup::EndGameYouWon : MatchPopup::YouLost);
    // Without a popup there is nothing to fill, but ShowResult still counts the match.
    if (!popup) return;
    // Coins is the stake without a sign: 500 is shown as 500 to the winner and as -500 to the
    // loser.
    popup->Put(MatchResultPopupComponent{.Coins = hasWon ? result.Coins : -result.Coins,
                                         .Xp = static_cast<int>(result.Xp),
                                         .PlayerScore = result.PlayerScore,
                                         .OpponentScore = result.OpponentScore,
                                         .Tips = result.Tips,
                                         .CanRematch = result.CanRematch,
                                         .IsOppoenentLeft = gameplay.isOpponentLeft(),
                                         .IsPlayAgainOffer = gameplay.isOpponentPlayAgainOffer(),
                                         .QuestsCollectAvailable = result.QuestsCollectAvailable,
                                         .WinType = result.WinType});
}

static void ShowResult(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    CloseLesserPopups(contexts.popup());
    // Asked for before the checks below, so it happens even if the player or the result is
    // missing.
    contexts.gameInfo().isVirtualItemsStoreUpdateRequired(true);
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    if (!player)
        return Log().Error("ShowMatchResultSystem>> Player entity is null. Can't find 'GameplayPlayerType.Player'");
    if (!gameplay.hasMatchResult()) return;
    const std::int64_t playerId = player->playerInfo().Id;
    const bool hasWon = gameplay.matchResult().WinnerId == playerId;
    OpenResultPopup(contexts, hasWon);
    // Gives the move to nobody and under a new number, so the passes of the last turn no longer
    // count as those of the current one.
    if (gameplay.hasMoveOrder()) gameplay.ReplaceMoveOrder(GameplayPlayerType::None, gameplay.moveOrder().Number + 1);
    // A closed game is neither a win nor a loss.
    if (!MatchIs(gameplay, MatchStatus::GameClosed)) Count(contexts, hasWon);
    contexts.gameInfo().CreateEntity().AddUpdatePlayerDetails(playerId);
    ShowWaiting(contexts.popup(), false);
}

/// Whether another match may be played on the same board.
static void AskForRoom(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const LevelInfoComponent* info = LevelInfo(gameplay);
    if (!info) return Log().Warning("Missing LevelInfo data in Gameplay context!");
    if (info->IsChallenge) return;
    int location = 0;
    const char* end = info->Index.data() + info->Index.size();
    // The whole text must be a number. "12" is read to its end and gives 12, while "12a" stops at
    // the letter and is refused. An empty text ends where it begins, so it needs a check of its
    // own.
    if (std::from_chars(info->Index.data(), end, location).ptr != end || info->Index.empty())
        return Log().Warning("Int32.TryParse could not parse Location ID '{0}' to an int", info->Index);
    // The answer may come when the board has gone or changed. So the index is copied, not the
    // pointer to the info, and the board is looked up anew.
    const auto answered = [&gameplay, index = info->Index](const Request<GetRoomRequest>& request) {
        if (request.Response.Success) return;
        GameplayEntity* board = LevelEntity(gameplay);
        // Another board may have taken its place by now; the mark is for the one that was asked
        // about.
        if (!board)
            Log().Warning("Missing LevelInfo data in Gameplay context! Looks like it is already deleted");
        else if (board->levelInfo().Index == index)
            board->isLevelExpired(true);
    };
    IRequestManager& requests = *contexts.dI().requestManager();
    requests.Send(GetRoomRequest{.LocationId = location}).SwallowError()(answered).Forget();
}

/// Somebody has gone, given up, run out of time or answered a double: only the server's word is missing.
static bool IsWordDue(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    // Without a match nothing is due, and with a result the word has already come.
    if (!gameplay.hasMatch() || gameplay.hasMatchResult()) return false;
    // The status stays Recieved after the player's answer, until the server confirms it. An offer
    // whose popup is neither on the screen nor pending has therefore been answered.
    const bool isAnswered = gameplay.hasDoubleInfo() && gameplay.doubleInfo().Status == DoubleStatus::Recieved &&
                            !IsShowingNowOrPending(contexts.popup(), MatchPopup::DoubleOffer);
    // Any status other than Started means that the match has stopped here, while the result is
    // still outstanding.
    return gameplay.isOpponentLeft() || gameplay.isMatchSynchronizing() || isAnswered ||
           !MatchIs(gameplay, MatchStatus::Started);
}

/// When the word doesn't come, the game asks for it, and doesn't wait for ever.
static void MissingWordFeature(ecs::Feature& word, Contexts& contexts) {
    // In seconds: the game asks once after 5, and gives up after 15.
    static constexpr float Patience = 5;
    auto& waited = word.Keep<float>();
    word.EachFrame("AskForEndSystem", [&] {
        // Who comes back to the server hears it anyway, and what has come while the game slept in the frames after it.
        const bool isWaiting =
            IsWordDue(contexts) &&
            contexts.dI().signalRManager()->GameplayConnectionState() == ConnectionState::Connected;
        const float before = waited;
        // A single frame adds at most a tenth of a second, so a pause of a minute doesn't use up
        // the patience at one stroke. When the word is no longer due or the connection is lost,
        // the count starts again from 0.
        waited = isWaiting ? waited + std::min(engine::Stage::current().clock().deltaTime(), .1f) : 0;
        // True only in the frame that crosses the limit. From 4.95 to 5.05 the question is sent;
        // in the next frame the earlier value is already above 5.
        if (before < Patience && waited >= Patience) AskForMatch(contexts);
        if (waited < 3 * Patience) return;
        // Starts over, so that leaving isn't repeated in the next frame.
        waited = 0;
        ShowWaiting(contexts.popup(), false);
        LeaveWithoutWinner(contexts);
    });
}

/// From the resignation or the server's last word to the result on the screen.
void MatchFinishFeature(ecs::Feature& finish, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    finish.Add(MissingWordFeature, contexts);
    finish.On("MatchFinisherSystem", gameplay, {GameplayMatcher::Match()}, [&] {
        // Finish changes the status as well; with a result there is nothing left to wait for.
        if (gameplay.hasMatchResult()) return;
        const MatchStatus status = gameplay.match().Status;
        // After these three the match is over for the player, but the outcome is the server's to
        // tell, so the waiting popup bridges the gap. HandleEnd closes it.
        if (status == MatchStatus::Resign || status == MatchStatus::TimeOut ||
            status == MatchStatus::PlayerDeclineDoubleOffer)
            ShowWaiting(contexts.popup(), true);
        // Of the statuses handled here, a resignation is the one that is reported with a call.
        if (status == MatchStatus::Resign) MakeSimpleCall(contexts.backend(), gameplayhub::Method::EndMatch);
    });
    finish.On("MatchFinishHandleSystem", contexts.backend(), {BackendMatcher::MatchEnded()}, [&](BackendEntity& event) {
        HandleEnd(contexts, event.matchEnded());
        // The event is used up, whichever way HandleEnd has chosen.
        event.isReadyToDestroy(true);
    });
    // Goes on with what follows a match, once its last move has been shown.
    finish.On("CheckForMatchResultSystem", gameplay, {GameplayMatcher::MatchResult(), GameplayMatcher::MoveComplete()},
              [&] {
                  // If the result comes while the opponent's last move is being shown, nothing
                  // happens yet, and MoveComplete runs the check again. The test for EndMatchFlow
                  // keeps a flow that has begun from being set back to Init.
                  if (gameplay.hasMatchResult() && !gameplay.hasEndMatchFlow() && !IsLastMoveBeingShown(gameplay))
                      gameplay.ReplaceEndMatchFlow(EndMatchState::Init);
              });
    finish.On("ShowMatchResultSystem", gameplay, {GameplayMatcher::ReadyToShowMatchResult()},
              [&] { ShowResult(contexts); });
    // Independent of ShowResult: the room is asked about even if the result popup couldn't be
    // opened.
    finish.On("GetRoomStatusOnMatchResultSystem", gameplay, {GameplayMatcher::ReadyToShowMatchResult()},
              [&] { AskForRoom(contexts); });
    // After a heavy loss the lobby offers coins.
    finish.On("DropPotentialRuleSystem", gameplay, {GameplayMatcher::MatchResult()}, [&] {
        const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
        const MatchResultComponent& result = gameplay.matchResult();
        // Weighs the coins lost against those in the purse, and only for a known player who isn't
        // the winner.
        if (player && player->playerInfo().Id != result.WinnerId &&
            IsHeavyLoss(result.Coins, Coins(contexts.playerData())))
            contexts.gameInfo().isDropPotential(true);
    });
    finish.On("ShowPreloaderOnMatchEndBeginningSystem", contexts.backend(), {BackendMatcher::BeginMatchEnd()}, [&] {
        // The end may already be known when this arrives. The waiting popup would then come up
        // after HandleEnd has closed it.
        if (!gameplay.hasMatchResult()) ShowWaiting(contexts.popup(), true);
    });
}

}  // namespace game
