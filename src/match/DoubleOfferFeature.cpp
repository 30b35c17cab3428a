/*
 * Keeps the doubling cube in step with the backend while a match runs. Responses to the player's
 * offers and new offers from the opponent both rewrite DoubleInfo, and both can end the turn
 * through EndTurn. The opponent's answer is parked as a DoubleOfferPopupStatus entity until the
 * timer popup closes or a match result exists; ShowAnswer then turns it into an accept or decline
 * popup, which a two-second timer closes. Separately, changes to the level, the cube or either
 * wallet recompute the stake that the next doubling could reach.
 */
#include <algorithm>

#include "app/Features.h"
#include "app/Timers.h"
#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "gameinfo/Profiles.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

/// The opponent's answer waits for the popup that shows the opponent thinking.
static void KeepAnswer(Contexts& contexts, bool hasAccepted) {
    contexts.popup().CreateEntity().AddDoubleOfferPopupStatus(hasAccepted);
}

static void ShowAnswer(PopupContext& popups) {
    const auto answers = popups.GetGroup(PopupMatcher::DoubleOfferPopupStatus()).entities();
    if (answers.size() == 0) return;
    // The flag is read before the entity is destroyed. With the entity gone, a later trigger finds
    // no answer and opens no second popup.
    const bool hasAccepted = answers[0].doubleOfferPopupStatus().OpponentAccepted;
    answers[0].Destroy();
    // If an answer popup is already showing or queued, the kept answer is dropped without opening
    // another.
    if (!IsShowingNowOrPending(popups, MatchPopup::DoubleOfferAcceptResponse) &&
        !IsShowingNowOrPending(popups, MatchPopup::DoubleOfferDeclineResponse))
        OpenPopup(popups, hasAccepted ? MatchPopup::DoubleOfferAcceptResponse : MatchPopup::DoubleOfferDeclineResponse);
}

static void EndTurn(Contexts& contexts) {
    SendReady(contexts.backend());
    TurnComplete(contexts.gameplay());
}

static void TakeOffer(Contexts& contexts, bool canBeaver) {
    GameplayContext& gameplay = contexts.gameplay();
    PopupContext& popups = contexts.popup();
    ClosePopup(popups, MatchPopup::Resign);
    contexts.playerData().isMakeOpponentWalletUpdate(true);
    PopupEntity* offer = OpenPopup(popups, MatchPopup::DoubleOffer);
    // When OpenPopup gives no entity, the popup that exists already gets the new beaver flag
    // instead.
    if (!offer) offer = GetPopupEntity(popups, MatchPopup::DoubleOffer);
    offer->ReplaceDoubleOfferPopup(canBeaver);
    // Whoever doubles again has taken the player's own offer.
    const DoubleInfoComponent cube = gameplay.doubleInfo();
    // Requested means that an offer or beaver of the player was still open. In that case the bet
    // rises to DoubledBet below; otherwise CurrBet stays as it is while the new offer waits for
    // its answer.
    const bool isTaken = cube.Status == DoubleStatus::Requested;
    ClosePopup(popups, MatchPopup::DoubleOfferTimer);
    // An answer that is still kept would show up later as the reply to an offer that this new one
    // has overtaken.
    for (PopupEntity& answer : popups.GetGroup(PopupMatcher::DoubleOfferPopupStatus()).entities()) answer.Destroy();
    gameplay.ReplaceDoubleInfo(cube.Step, cube.Owner, isTaken ? DoubledBet(gameplay) : cube.CurrBet,
                               DoubleStatus::Recieved);
    EndTurn(contexts);
}

/// Whoever comes back to a match first hears how the cube lies, and of the running turn often in the same frame.
static bool IsOlderThanTurn(Contexts& contexts, const BackendEntity& message) {
    const std::int64_t running = FindTurnStart(contexts.gameplay())->turnStart().Time;
    // Creation indexes give the order of arrival. A message with index 7 is older if a turn start
    // with index 9 carries the running turn's timestamp; a message with index 9 after a turn start
    // with index 7 is not.
    return std::ranges::any_of(
        contexts.backend().GetGroup(BackendMatcher::OnTurnStart()).entities(), [&](const BackendEntity& turn) {
            return turn.creationIndex() > message.creationIndex() && turn.onTurnStart().Timestamp == running;
        });
}

/// Whether a side has left the table or run out of time.
static bool HasBrokenOff(EndGameReason reason) {
    return reason == EndGameReason::Disconnected || reason == EndGameReason::GameClosed ||
           reason == EndGameReason::MatchTimeOut || reason == EndGameReason::MoveTimeOut;
}

/// The stake after the next doubling, as far as both sides can pay it.
static void CalculatePossibleBet(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const LevelInfoComponent* board = LevelInfo(gameplay);
    if (!board || !IsPlayerProfileExist(contexts.playerData()) || !IsOpponentProfileExist(contexts.opponentData()))
        return;
    // Before the first doubling there is no cube bet above zero, so the level's own bet is the
    // base.
    const bool isDoubled = gameplay.hasDoubleInfo() && gameplay.doubleInfo().CurrBet > 0;
    const std::int64_t bet = isDoubled ? gameplay.doubleInfo().CurrBet : board->Bet;
    // The raise is limited by the poorer side. With a bet of 100 and wallets of 500 and 60 the
    // raise is 60 and the stake 160; a MaxBet of 150 would cut that to 150.
    const std::int64_t raise = std::min({bet, Coins(contexts.playerData()), Coins(contexts.opponentData())});
    gameplay.ReplacePossibleDoubleCalculated(std::min(bet + raise, board->MaxBet));
}

/// Offers to double, from either side, and what becomes of them.
void DoubleOfferFeature(ecs::Feature& doubleOffer, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    BackendContext& backend = contexts.backend();
    PopupContext& popups = contexts.popup();

    doubleOffer.On("DoubleOfferResponseHandleSystem", backend, {BackendMatcher::OnDoubleinfoResponse()},
                   [&](const BackendEntity& event) {
                       if (!gameplay.hasDoubleInfo()) return;
                       // Taken before DoubleInfo is replaced, because the steps below depend on
                       // what the cube was waiting for, not on the new Successful status.
                       const DoubleStatus status = gameplay.doubleInfo().Status;
                       const auto [step, bet, owner] = event.onDoubleinfoResponse();
                       gameplay.ReplaceDoubleInfo(step, owner, bet, DoubleStatus::Successful);
                       // An answer from before this turn began changes the cube, but doesn't end the turn.
                       const bool isAnswer = IsOpponentsTurn(gameplay) && !IsOlderThanTurn(contexts, event);
                       // A cube that was settled already needs no more than the new values, unless
                       // this is a live answer in the opponent's turn.
                       if (status == DoubleStatus::Successful && !isAnswer) return;
                       // It shows when the popup that waits for it has gone.
                       if (ClosePopup(popups, MatchPopup::DoubleOfferTimer) && status == DoubleStatus::Requested)
                           KeepAnswer(contexts, true);
                       // A match that has just been taken up again goes on with the player's turn.
                       const bool isTakenUp = gameplay.moveOrder().Number == MoveOrderComponent::StartValue;
                       // The turn ends only when the cube goes to the opponent. While the move
                       // number is still at StartValue, it also takes a live answer to end it.
                       if (owner == GameplayPlayerType::Opponent && (!isTakenUp || isAnswer)) EndTurn(contexts);
                   });
    doubleOffer.On("DoubleOfferReceiveHandleSystem", backend, {BackendMatcher::OnDoubleOfferReceived()},
                   [&](const BackendEntity& event) {
                       // An offer that comes before the client has reached the opponent's turn is
                       // passed over here. EarlyMessagesFeature keeps it and raises it again when
                       // that turn starts.
                       if (MatchIs(gameplay, MatchStatus::Started) && IsOpponentsTurn(gameplay))
                           TakeOffer(contexts, event.onDoubleOfferReceived().CanBeaver);
                   });
    // A request still open when the match ends with a winner counts as declined, so a refusal is
    // kept for ShowAnswer to present.
    doubleOffer.On("DoubleOfferEndGameSystem", backend, {BackendMatcher::MatchEnded()}, [&](const BackendEntity& end) {
        ClosePopup(popups, MatchPopup::DoubleOffer);
        ClosePopup(popups, MatchPopup::DoubleOfferTimer);
        // Nobody has refused in a match that is called off.
        if (end.matchEnded().WinnerId && gameplay.hasDoubleInfo() &&
            gameplay.doubleInfo().Status == DoubleStatus::Requested)
            KeepAnswer(contexts, false);
    });
    // A new turn shows that the match went on after the player's offer, so CheckEnd in
    // ExtraCheckFeature no longer links a later loss to it.
    doubleOffer.On("DoubleOfferEndOnTurnStartSystem", gameplay, {GameplayMatcher::TurnStart()},
                   [&] { gameplay.isAskDoubleCommand(false); });
    OnPopupClosed(
        doubleOffer, "DoubleOfferShowResponsePopupOnTimeCloseSystem", contexts, {MatchPopup::DoubleOfferTimer}, [&] {
            // Recieved means that the opponent has doubled back. TakeOffer opens a popup for that,
            // so no answer popup is shown.
            const bool isAskedBack = gameplay.hasDoubleInfo() && gameplay.doubleInfo().Status == DoubleStatus::Recieved;
            if (!gameplay.hasMatchResult() && !isAskedBack) ShowAnswer(popups);
        });
    doubleOffer.On("DoubleOfferShowResponsePopupOnResponseSystem", popups, {PopupMatcher::DoubleOfferPopupStatus()},
                   [&] {
                       // Once there is a match result, the answer is shown as soon as it is kept,
                       // without waiting for the timer popup to close. Before that, the system
                       // above shows it.
                       if (gameplay.hasMatchResult()) ShowAnswer(popups);
                   });
    doubleOffer.On(
        "DoubleOfferResponseTimerStartSystem", popups, {PopupMatcher::PopupShowing()}, [&](const PopupEntity& popup) {
            // The two seconds run from the moment the answer popup shows, not from the request to
            // open it, so time spent in the queue doesn't shorten them.
            if (popup.hasPopupRequest() &&
                AreEquals(popup.popupRequest().Alias,
                          {MatchPopup::DoubleOfferAcceptResponse, MatchPopup::DoubleOfferDeclineResponse}))
                StartTimer(contexts.timers(), TimerName::ShowDoubleOfferResponsePopup, TimeSpan::FromSeconds(2));
        });
    OnTimer(doubleOffer, "DoubleOfferShowResponsePopupTimerCompletedSystem", contexts,
            TimerName::ShowDoubleOfferResponsePopup, [&] {
                ClosePopup(popups, MatchPopup::DoubleOfferAcceptResponse);
                ClosePopup(popups, MatchPopup::DoubleOfferDeclineResponse);
            });
    doubleOffer.On("DoubleOfferEndOnMatchEndSystem", backend, {BackendMatcher::MatchEnded()},
                   [&](const BackendEntity& event) {
                       if (HasBrokenOff(event.matchEnded().EndReason)) gameplay.isAskDoubleCommand(false);
                   });
    // The inputs live in three contexts, so three registrations share this calculation. It returns
    // early while the level or a profile is missing, and a later change triggers it again.
    const auto calculate = [&] { CalculatePossibleBet(contexts); };
    doubleOffer.On("DoubleOfferCalculatePossibleBetSystem", gameplay,
                   {GameplayMatcher::LevelInfo(), GameplayMatcher::DoubleInfo()}, calculate);
    doubleOffer.On("DoubleOfferCalculatePossibleBetSystem", contexts.playerData(), {PlayerDataMatcher::Wallet()},
                   calculate);
    doubleOffer.On("DoubleOfferCalculatePossibleBetSystem", contexts.opponentData(), {OpponentDataMatcher::Wallet()},
                   calculate);
}

}  // namespace game
