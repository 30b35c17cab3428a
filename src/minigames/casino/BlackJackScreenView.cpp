/*
 * Shows the Card Room's blackjack table from the casino context and turns its keys into request
 * flags there. A session update sets the panels and bets, then clears the table or deals to it;
 * once the cards lie there, Dealt dims the waiting hand's bet and, at the end, puts the results
 * into the context. A separate flag, raised a second later, says that they may be shown. Keys that
 * send a request also freeze the page, and ShowKeys runs again when the freeze comes or goes.
 * Leaving during a deal request or an unfinished hand goes through a confirmation popup.
 */
#include "app/DataGroup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "minigames/blackjack/Hands.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/BlackJackScreenView.h"
#include "views/LeaveBlackjackConfirmPopupView.h"

namespace game {
namespace {

/// The table of the Card Room.
class BlackJackScreenView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    using Key = engine::Ref<engine::Selectable>;
    using ObjectRef = engine::Ref<engine::SceneObject>;

    DataGroup<BlackjackCasinoEntity, BlackJackSessionComponent> Session{*this, &BlackJackScreenView::UpdatedSession};
    DataGroup<BlackjackCasinoEntity, BlackJackBetComponent> Bet{*this, &BlackJackScreenView::UpdatedBet};
    DataGroup<BlackjackCasinoEntity, BlackJackCasinoShowSplitPopupComponent> SplitOffer{
        *this, &BlackJackScreenView::UpdatedSplitOffer};
    // The component's mere presence is the state, so its removal has to be noticed as well as its
    // arrival.
    DataGroup<BlackjackCasinoEntity, FreezeUIComponent> Frozen{*this, &BlackJackScreenView::ShowKeys, AddedOrRemoved};

    void ViewEnable() override {
        // The subscription ends when the view is disabled, so it is made anew each time the view
        // is enabled.
        SubscribeEntityWithComponents(
            BlackjackCasinoMatcher::HighlightedHand(), [this](BlackjackCasinoEntity& entity) { ShowWin(entity); },
            ObserveFlags::DisposeOnDisable);
    }

    /// What a hand brings stands where its bet was.
    void ShowWin(const BlackjackCasinoEntity& entity) {
        const BlackjackHand winner = entity.highlightedHand().Hand;
        // The house has no bet text to write to.
        if (winner == BlackjackHand::Dealer) return;
        const HandSign sign = winner == BlackjackHand::Left ? HandSign::Left : HandSign::Right;
        // A bet of 500 is shown as a gain made from 1000: the stake and as much again.
        if (const HandComponent* hand = FindHand(C().blackjackCasino(), sign))
            bets()[sign]->text(Format("+{0}", ToPriceFormat(2 * hand->Bet)));
    }

    void UpdatedBet() {
        // During a hand the betting controls are left alone; the bets of the hands themselves are
        // written by UpdatedSession.
        if (!Session || !Session->IsEnded) return;
        const float distance = static_cast<float>(Bet->BetMax - Bet->BetMin);
        _currentBet->text(ToBalanceFormat(Bet->Bet));
        // The slider runs from 0 to 1: with limits of 100 and 500, a bet of 200 gives 100 / 400 =
        // 0.25. Equal limits give 0 and avoid a division by zero. The value is set silently
        // because the bet itself follows the slider.
        _betSlider->SetValueSilently(distance > 0 ? static_cast<float>(Bet->Bet - Bet->BetMin) / distance : 0);
        _maxBet->interactable(Bet->Bet != Bet->BetMax);
    }

    void UpdatedSession() {
        BlackjackCasinoContext& table = C().blackjackCasino();
        // A hand that has ended stays on the table until the session is ready to play again, so
        // that its cards and results can be seen.
        const bool isClear = Session->IsEnded && Session->ReadyToPlay;
        _betPanel->SetActive(isClear);
        _leftHand->SetActive(table.player().Splitted);
        for (const auto& [sign, bet] : bets()) {
            const HandComponent* hand = FindHand(table, sign);
            // The text's parent is switched, so the whole bet display goes when there is no such
            // hand.
            bet->object().parent()->SetActive(hand);
            // This also puts the bet back where ShowWin wrote a gain.
            if (hand) bet->text(Format("BET: {0}", ToPriceFormat(hand->Bet)));
        }
        // An update that brings no new card still passes through Deal, which calls Dealt after a
        // short pause, so the dimming and the results don't depend on a card being added.
        if (isClear)
            _table->Clear();
        else
            _table->Deal(CardsToDeal(), [this] { Dealt(); });
        ShowKeys();
    }

    // The map is built at each call and holds references to the texts: writing through it changes
    // the scene, while changing the map itself changes nothing in the view.
    std::map<HandSign, engine::Ref<engine::Text>> bets() const {
        return {{HandSign::Right, _rightBet}, {HandSign::Left, _leftBet}};
    }

    /// The second hand has one card at first; the next lies covered until the hand is played.
    static CardTable::Cards CardsToDeal() {
        CardTable::Cards cards = CardsOn(C().blackjackCasino());
        std::vector<CardData>& left = cards.Hands[CardTable::Left].Cards;
        // Once the real second card arrives, the left heap has a covered one to turn over instead
        // of taking another from the deck.
        if (left.size() == 1) left.emplace_back();
        return cards;
    }

    /// The results wait until the last card lies there.
    void Dealt() {
        BlackjackCasinoContext& table = C().blackjackCasino();
        const bool isSplit = table.player().Splitted;
        // The bet of a hand that waits is half dark, as its cards are.
        for (const auto& [sign, bet] : bets())
            bet->object().parent()->GetComponent<engine::CanvasGroup>()->alpha =
                !isSplit || Session->IsEnded || table.player().ActiveHand == sign ? 1 : .5f;
        // Everything below belongs to a finished hand; the dimming above is needed after each
        // deal.
        if (!Session->IsEnded) return;
        // A left hand may be kept in the context without a split, so it counts only when there was
        // one. Without a split the right hand is the only one, and its result goes out under the
        // sign Single.
        for (const HandSign sign : {HandSign::Right, HandSign::Left})
            if (const HandComponent* hand = FindHand(table, sign); hand && (sign == HandSign::Right || isSplit))
                table.CreateEntity().AddShowResult(hand->Bet, hand->Points, hand->Result, hand->Reason,
                                                   isSplit ? sign : HandSign::Single);
        // The results are already in the context when the flag is raised, so whoever waits for it
        // finds both hands of a split.
        StartRoutine(ShowResults());
    }

    // The routine touches only the context and no member of the view, hence static.
    static engine::Routine ShowResults() {
        co_await engine::Seconds(1);
        C().blackjackCasino().isReadyToShowResult(true);
    }

    void UpdatedSplitOffer() { _splitOffer->SetActive(SplitOffer->ShowPopup); }

    void ShowKeys() {
        // Without a session, or while the page is frozen, all these keys are off. The test for a
        // session also guards the reads of it below.
        const bool isAwake = Session && !Frozen;
        // Between the end of a hand and the moment the table is ready again, neither this key nor
        // the playing keys answer.
        _deal->interactable(isAwake && Session->IsEnded && Session->ReadyToPlay);
        for (const Key& key : {_hit, _stand, _double}) key->interactable(isAwake && !Session->IsEnded);
    }

    engine::Ref<CardTable> _table;
    engine::Ref<engine::Text> _currentBet, _rightBet, _leftBet;
    engine::Ref<engine::Slider> _betSlider;
    Key _maxBet, _deal, _hit, _stand, _double;
    ObjectRef _betPanel, _splitOffer, _leftHand;
};

// The popup adds only its alias to PopupView; the back key opens it by that alias, and both of its
// own keys close it by the same one.
class LeaveBlackjackConfirmPopup final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MinigamesPopup::LeaveBlackjackConfirmation; }
};

const engine::ComponentClass LeaveBlackjackConfirmPopup::type =
    engine::Describe<LeaveBlackjackConfirmPopup>("LeaveBlackjackConfirmPopup", {}, {}, &PopupView::type);

const engine::ComponentClass BlackJackScreenView::type =
    engine::Describe<BlackJackScreenView>("BlackJackScreenView",
                                          {{"table", &BlackJackScreenView::_table},
                                           {"current-bet", &BlackJackScreenView::_currentBet},
                                           {"right-bet", &BlackJackScreenView::_rightBet},
                                           {"left-bet", &BlackJackScreenView::_leftBet},
                                           {"bet-slider", &BlackJackScreenView::_betSlider},
                                           {"max-bet", &BlackJackScreenView::_maxBet},
                                           {"deal", &BlackJackScreenView::_deal},
                                           {"hit", &BlackJackScreenView::_hit},
                                           {"stand", &BlackJackScreenView::_stand},
                                           {"double", &BlackJackScreenView::_double},
                                           {"bet-panel", &BlackJackScreenView::_betPanel},
                                           {"split-offer", &BlackJackScreenView::_splitOffer},
                                           {"left-hand", &BlackJackScreenView::_leftHand}},
                                          {}, &ReactiveViewBase::type);

}  // namespace

static const ViewInput screen(ViewsLookup::BlackJackScreenViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::BlackJackScreenView;
    BlackjackCasinoContext& table = contexts.blackjackCasino();
    // The keys sleep until the cards lie there.
    const auto onKey = [&](int key, void (BlackjackCasinoEntity::*flag)(bool)) {
        // The handler outlives this call of onKey, so the flag is captured by value; the table is
        // a context that lives on elsewhere.
        on.OnClick(key, [&table, flag] {
            (table.CreateEntity().*flag)(true);
            // The freeze comes with the request itself, so a second tap can't send another one
            // while the first is being answered.
            table.isFreezeUI(true);
        });
    };
    onKey(DealButton, &BlackjackCasinoEntity::isBjMakeBet);
    onKey(HitButton, &BlackjackCasinoEntity::isBjMakeHit);
    onKey(StandButton, &BlackjackCasinoEntity::isBjStand);
    onKey(DoubleButton, &BlackjackCasinoEntity::isBjMakeDouble);
    onKey(AcceptSplitButton, &BlackjackCasinoEntity::isBjMakeSplit);
    on.OnClick(DeclineSplitButton, [&] {
        table.ReplaceBlackJackCasinoShowSplitPopup(false, true);
        // Declining sends no request whose answer could end the freeze, so the keys are released
        // right here.
        table.isFreezeUI(false);
    });
    on.OnClick(MaxBet, [&] { table.ReplaceBlackJackLocationNewBet(1); });
    on.On(InputEventType::Drag, BetSlider, [] {});  // The bet follows its value.
    on.OnClick(BackButton, [&] {
        // With the deal the bet is on the table, before its cards are.
        const bool isDealing = table.hasRequestProgress() && table.requestProgress().InProgress;
        // Only an idle table, with no deal under way and no open hand, can be left without asking.
        if (isDealing || (table.hasBlackJackSession() && !table.blackJackSession().IsEnded))
            OpenPopup(contexts.popup(), MinigamesPopup::LeaveBlackjackConfirmation);
        else
            table.isBlackjackCasinoExitNow(true);
    });
});

static const ViewInput leaving(ViewsLookup::LeaveBlackjackConfirmPopupViewName, [](Contexts& contexts,
                                                                                   HandleViewInputSystem& on) {
    using namespace ViewsLookup::LeaveBlackjackConfirmPopupView;
    const auto close = [&] { ClosePopup(contexts.popup(), MinigamesPopup::LeaveBlackjackConfirmation); };
    on.OnClick(StayButton, close);
    // The local closing function is copied into the handler, because it is gone once this setup
    // returns.
    on.OnClick(ForfeitButton, [&, close] {
        close();
        // Only this key gives up the hand; the other one just closes the popup and lets the game
        // go on.
        contexts.blackjackCasino().isExitBlackjackProcessing(true);
    });
});

}  // namespace game
