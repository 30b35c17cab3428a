/*
 * Shows the results of a finished hand one at a time and clears the table after the last. Each
 * ShowResult entity is one result still to be shown, and ReadyToShowResult is the signal to take
 * the next. A result gives a bubble and moves its chips at once, or opens a popup and moves them
 * when that is closed; either way a timer raises the signal again. When no result is left, the
 * signal leads to the cleanup.
 */
#include "contexts/BlackjackCasino.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "contexts/Sound.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/WalletHolds.h"
#include "minigames/blackjack/Hands.h"
#include "minigames/casino/CasinoTable.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"

namespace game {

// None and Blackjack share the empty title after the switch. There is no default case, so a new
// Result needs a decision of its own here.
static const char* TitleOf(Result result) {
    switch (result) {
        case Result::Win: return "WIN!";
        case Result::Lose: return "LOSE!";
        case Result::Tie: return "PUSH";
        case Result::Bust: return "BUST";
        case Result::None:
        case Result::Blackjack: break;
    }
    return "";
}

static const char* WordsFor(Reason reason) {
    switch (reason) {
        case Reason::None: break;
        case Reason::Tie: return "THAT'S A TIE";
        case Reason::DealerBust: return "DEALER EXCEEDED 21";
        case Reason::BestScore: return "YOU HAVE THE BEST SCORE";
        case Reason::PlayerBlackjack: return "BLACKJACK";
        case Reason::DealerBlackjack: return "DEALER HAS BLACKJACK";
        case Reason::PlayerBust: return "YOU EXCEEDED 21";
        case Reason::WorstScore: return "DEALER HAS THE BEST SCORE";
    }
    return "";
}

/// The first hand's result comes before the second's.
static BlackjackCasinoEntity* NextResult(BlackjackCasinoContext& table) {
    BlackjackCasinoEntity* next = nullptr;
    for (BlackjackCasinoEntity& entity : table.GetGroup(BlackjackCasinoMatcher::ShowResult()).entities())
        if (!next || next->showResult().Hand == HandSign::Left) next = &entity;
    return next;
}

/// What was won goes to the purse with the last chips.
static void MoveChips(Contexts& contexts) {
    // The result being shown must be destroyed before this is called, as NextResult would find it
    // again and the purse would stay held. After a split, the first call finds the second hand's
    // result and holds on; the second call finds none and releases.
    contexts.blackjackCasino().CreateEntity().isAnimateChipsResult(true);
    if (!NextResult(contexts.blackjackCasino())) ReleaseWallet(contexts.gameInfo(), WalletHolder::BlackjackCasino);
}

// The dealer's light belongs to one result and goes out with the next, while a hand that has won
// stays lit until the cleanup. If the first hand of a split loses and the second wins, the dealer
// is lit first, then the left hand alone.
static void Light(BlackjackCasinoContext& table, const ShowResultComponent& shown) {
    for (BlackjackCasinoEntity& entity : table.GetGroup(BlackjackCasinoMatcher::HighlightedHand()).entities())
        if (entity.highlightedHand().Hand == BlackjackHand::Dealer) entity.Destroy();
    // A dealer with more than 21 points isn't lit, even when the player's hand has lost.
    if (shown.Result == Result::Lose && table.dealer().Points <= 21)
        table.CreateEntity().AddHighlightedHand(BlackjackHand::Dealer);
    if (shown.Result == Result::Win)
        table.CreateEntity().AddHighlightedHand(shown.Hand == HandSign::Left ? BlackjackHand::Left
                                                                             : BlackjackHand::Right);
}

/// Three cards or more that make 21 are what one kind of challenge asks for.
static bool IsWinBy21(Contexts& contexts, const ShowResultComponent& shown) {
    // A hand that wasn't split is looked up under Right, so Single has to be turned into that sign
    // first.
    const HandSign sign = shown.Hand == HandSign::Left ? HandSign::Left : HandSign::Right;
    const HandComponent* hand = FindHand(contexts.blackjackCasino(), sign);
    return (shown.Reason == Reason::BestScore || shown.Reason == Reason::DealerBust) && hand &&
           hand->Cards.size() > 2 && hand->Points == 21 && IsInChallengeWinBy21Location(contexts);
}

/// A great win has a popup of its own, and its chips wait until that is closed.
static bool ShowBigWin(Contexts& contexts, const ShowResultComponent& shown) {
    const bool isBlackjack = shown.Reason == Reason::PlayerBlackjack;
    if (!isBlackjack && !IsWinBy21(contexts, shown)) return false;
    PopupEntity* popup = OpenPopup(contexts.popup(), MinigamesPopup::BigWin);
    if (!popup) return false;
    // A bet of 100 shows 250 for a blackjack and 200 for a win with 21 points. The multiplication
    // comes before the division, so an odd bet loses less than one coin: 25 gives 62.
    popup->AddBigWinInfo(isBlackjack ? BigWinType::BlackjackCasino : BigWinType::BlackJack21Points,
                         isBlackjack ? shown.Bet * 5 / 2 : shown.Bet * 2);
    return true;
}

// The title comes from the result to show, the words from the reason. Only a split hand gets a
// side, so that its bubble stands by its own cards.
static void ShowBubble(Contexts& contexts, const ShowResultComponent& shown, Result result) {
    PopupEntity& bubble = contexts.popup().CreateEntity();
    bubble.AddShowBubble(BubbleAlias::Bj);
    bubble.AddBjBubble(TitleOf(result), WordsFor(shown.Reason));
    if (shown.Hand != HandSign::Single)
        bubble.AddPreferredAlignment(VerticalAlignmentOption::Bottom, shown.Hand == HandSign::Left
                                                                          ? HorizontalAlignmentOption::Left
                                                                          : HorizontalAlignmentOption::Right);
}

/// When a hand is over in the Card Room: one result after the other, the chips with each, then a clean table.
void BlackjackCasinoResultsFeature(ecs::Feature& results, Contexts& contexts) {
    BlackjackCasinoContext& table = contexts.blackjackCasino();
    // Whoever has got up and sat down again plays another hand.
    const auto goOn = [&] {
        // The Id is noted when the timer starts. After a cleanup the session has another one, and
        // the timer then does nothing.
        engine::Stage::current()
            .After(2,
                   [&, hand = table.blackJackSession().Id] {
                       if (table.blackJackSession().Id == hand) table.isReadyToShowResult(true);
                   })
            .Forget();
    };

    results.On("BlackjackCasinoShowResultSystem", table, {BlackjackCasinoMatcher::ReadyToShowResult()}, [&, goOn] {
        if (IsNotIn(contexts.gameFlow(), GameState::BlackJack)) return;
        // The signal is lowered before anything else is done, so that goOn can raise it anew for
        // the next result.
        table.isReadyToShowResult(false);
        BlackjackCasinoEntity* next = NextResult(table);
        // With the last result gone, the next signal ends the round. A split hand thus shows its
        // second result 2 seconds after the first and is cleared 2 seconds later, if no popup
        // comes between.
        if (!next) return table.CreateEntity().isBjMakeCleanup(true);
        // A copy is taken, because the entity is destroyed on the next line and its values are
        // needed to the end of the rule.
        const ShowResultComponent shown = next->showResult();
        next->Destroy();
        const Result result = ResultToShow(shown);
        // When the popup has opened, neither the chips nor the timer start here. The rule for
        // closing it does both, so the next result can't appear behind it.
        if (!ShowBigWin(contexts, shown)) {
            ShowBubble(contexts, shown, result);
            MoveChips(contexts);
            goOn();
        }
        PlayResultSound(contexts.sound(), result);
        Light(table, shown);
    });

    OnPopupClosed(results, "BlackjackCasinoReadyToAnimateChipsSystem", contexts, {MinigamesPopup::BigWin}, [&, goOn] {
        // The popup may close after the player has left or when no finished hand lies there; then
        // there are no chips to move.
        if (IsNotIn(contexts.gameFlow(), GameState::BlackJack) || !table.blackJackSession().IsEnded) return;
        engine::Stage::current().After(.2, [&] { MoveChips(contexts); }).Forget();
        goOn();
    });
}

}  // namespace game
