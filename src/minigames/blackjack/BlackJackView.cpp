/*
 * Shows blackjack as a page whose state lives in the blackjack context. Keys put request flags or
 * a new bet there, and the data groups call back here when the bet, the request or the session
 * changes. A session update goes to the card table, which clears, lays or deals; when a deal is
 * done, Dealt wakes the keys and, if the hand is over, EndHand tells the results and asks for the
 * cleanup. ShowKeys works out all keys afresh, so it can be called after any change.
 */
#include "app/DataGroup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "gameinfo/WalletHolds.h"
#include "minigames/blackjack/BlackJackBet.h"
#include "minigames/blackjack/Hands.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Numbers.h"
#include "views/BlackJackView.h"

namespace game {
namespace {

/// Blackjack's page of the games chest.
class BlackJackView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    using Key = engine::Ref<engine::Selectable>;

    DataGroup<BlackjackEntity, BlackJackBetComponent> Bets{*this, &BlackJackView::UpdatedBet};
    DataGroup<BlackjackEntity, RequestProgressComponent> Request{*this, &BlackJackView::ShowKeys};
    DataGroup<BlackjackEntity, BlackJackSessionComponent> Session{*this, &BlackJackView::UpdatedSession};

    void ViewEnable() override {
        // The next session update is the first since the page opened, so an unfinished hand is
        // laid out at once and not dealt again.
        _isBack = true;
        // ViewDisable let the wallet go, but a request may still be under way when the player
        // comes back, so the hold is taken again.
        if (Request && Request->InProgress) HoldWallet(C().gameInfo(), WalletHolder::Blackjack);
        ShowKeys();
    }

    /// A hand that is over is cleared away; one that goes on waits.
    void ViewDisable() override {
        // EndHand asks for the same cleanup from a routine of this view; a player who leaves
        // before its two seconds are over gets it from here.
        if (Session && Session->IsEnded && !Session->ReadyToPlay) C().blackjack().CreateEntity().isBjMakeCleanup(true);
        ReleaseWallet(C().gameInfo(), WalletHolder::Blackjack);
    }

    void UpdatedBet() {
        _bet->text(ToBalanceFormat(Bets->Bet));
        ShowKeys();
    }

    void UpdatedSession() {
        // The flag is used up by this one update; later ones deal their cards one by one.
        StartRoutine(ShowCards(std::exchange(_isBack, false)));
        ShowKeys();
    }

    /// The table runs only after this view.
    engine::Routine ShowCards(bool isBack) {
        if (isBack) co_await engine::EndOfFrame();
        // There are three cases: a table ready for a new bet is emptied, a hand found unfinished
        // on return is laid at once, and anything else is dealt. A hand that ended while the
        // player was away is dealt too, since only Deal leads to Dealt and so to the results.
        if (Session->ReadyToPlay)
            _table->Clear();
        else if (isBack && !Session->IsEnded)
            _table->Lay(CardsOn(C().blackjack()));
        else
            _table->Deal(CardsOn(C().blackjack()), [this] { Dealt(); });
    }

    void Dealt() {
        ShowKeys();
        if (Session->IsEnded) StartRoutine(EndHand());
    }

    /// One result after the other, also when the player has turned to something else meanwhile.
    engine::Routine EndHand() {
        const auto tell = [](double delay, HandSign sign) {
            const HandComponent* hand = FindHand(C().blackjack(), sign);
            if (!hand) return;
            // The result is a copy, because the hand it is read from may be replaced or destroyed
            // before the delay is over.
            const ShowResultComponent result{hand->Bet, hand->Points, hand->Result, Reason::None, sign};
            engine::Stage::current().After(delay, [result] { C().blackjack().CreateEntity().Put(result); }).Forget();
        };
        tell(.5, HandSign::Right);
        // PutGameState writes a left hand with each state, split or not, so finding one doesn't
        // prove that it was played.
        if (C().blackjack().player().Splitted) tell(1.5, HandSign::Left);
        // Both results, at 0.5 and 1.5 seconds, come before the cleanup.
        co_await engine::Seconds(2);
        C().blackjack().CreateEntity().isBjMakeCleanup(true);
    }

    void ShowKeys() {
        BlackjackContext& table = C().blackjack();
        // The table counts as waiting while cards still fly, so no key answers to a hand that
        // isn't fully shown.
        const bool isWaiting = (Request && Request->InProgress) || _table->isDealing();
        const bool isReady = Session && Session->ReadyToPlay && !isWaiting;
        // Between the end of a hand and its cleanup, IsEnded is true and ReadyToPlay false:
        // neither this nor isReady holds, and all keys sleep.
        const bool isPlaying = Session && !Session->IsEnded && !isWaiting;
        // Without a session the betting part is shown, but its keys stay off, as isReady needs
        // one.
        _ready->SetActive(!Session || Session->IsEnded);
        _playing->SetActive(Session && !Session->IsEnded);
        _hint->SetActive(isReady);
        _play->interactable(isReady);
        _plus->interactable(isReady && table.isBlackJackCanBetPlus());
        _minus->interactable(isReady && table.isBlackJackCanBetMinus());
        for (const Key& key : {_hit, _stand, _double}) key->interactable(isPlaying);
        _split->interactable(isPlaying && table.player().CanSplit);
    }

    bool _isBack = false;

    engine::Ref<CardTable> _table;
    engine::Ref<engine::Text> _bet;
    engine::Ref<engine::SceneObject> _ready, _playing, _hint;
    Key _play, _plus, _minus, _hit, _stand, _double, _split;
};

const engine::ComponentClass BlackJackView::type =
    engine::Describe<BlackJackView>("BlackJackView",
                                    {{"table", &BlackJackView::_table},
                                     {"bet", &BlackJackView::_bet},
                                     {"ready", &BlackJackView::_ready},
                                     {"playing", &BlackJackView::_playing},
                                     {"hint", &BlackJackView::_hint},
                                     {"play", &BlackJackView::_play},
                                     {"plus", &BlackJackView::_plus},
                                     {"minus", &BlackJackView::_minus},
                                     {"hit", &BlackJackView::_hit},
                                     {"stand", &BlackJackView::_stand},
                                     {"double", &BlackJackView::_double},
                                     {"split", &BlackJackView::_split}},
                                    {}, &ReactiveViewBase::type);

}  // namespace

static const ViewInput input(ViewsLookup::BlackJackViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::BlackJackView;
    BlackjackContext& table = contexts.blackjack();
    on.OnClick(PlayButton, [&] { table.CreateEntity().isBjMakeBet(true); });
    on.OnClick(HitButton, [&] { table.CreateEntity().isBjMakeHit(true); });
    on.OnClick(StandButton, [&] { table.CreateEntity().isBjStand(true); });
    on.OnClick(DoubleButton, [&] { table.CreateEntity().isBjMakeDouble(true); });
    on.OnClick(SplitButton, [&] { table.CreateEntity().isBjMakeSplit(true); });
    on.OnClick(PlusButton, [&] {
        // The limit is asked again at the click, so a bet at its upper end isn't stepped further
        // even if the key still answers.
        if (table.isBlackJackCanBetPlus()) table.Put(Step(table.blackJackBet(), 1));
    });
    on.OnClick(MinusButton, [&] {
        if (table.isBlackJackCanBetMinus()) table.Put(Step(table.blackJackBet(), -1));
    });
});

}  // namespace game
