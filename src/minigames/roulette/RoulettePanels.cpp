/*
 * Shows the panels around the roulette cloth and turns their buttons into calls on the bets. The
 * views hold no state of their own: groups on the Roulette context call them when bets, block,
 * response or paytable change, and they read afresh what to show. The ViewInput objects at the end
 * do the reverse and change only the context, so a click reaches the screen by way of the groups.
 */
#include "app/DataGroup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "minigames/roulette/RouletteBets.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Numbers.h"
#include "views/BetPanelView.h"
#include "views/MiniRouletteView.h"
#include "views/TotalBetPanelView.h"

namespace game {
namespace {

using ObjectRef = engine::Ref<engine::SceneObject>;
using Key = engine::Ref<engine::Selectable>;

/// The roulette's page of the games chest: the game, or what it pays.
class MiniRouletteView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override { UpdatedPaytable(); }
    void UpdatedPaytable() {
        // One flag drives both objects, so exactly one of them is active.
        _game->SetActive(!Paytable);
        _paytable->SetActive(static_cast<bool>(Paytable));
    }

    DataGroup<RouletteEntity, RouletteShowPaytableComponent> Paytable{*this, &MiniRouletteView::UpdatedPaytable,
                                                                      AddedOrRemoved};

    ObjectRef _game, _paytable;
};

/// What can be done with the chips now. While the ball runs nothing can.
class PanelsHolderView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override { Show(); }
    // Reads all it needs from the context, so it may run on any of its triggers and in any order.
    void Show() {
        RouletteContext& roulette = C().roulette();
        // An open bet goes before the total: with chips set and another being laid, only the bet
        // panel shows. With neither, the default one does.
        const bool isOpen = OpenBet(roulette), isAnySet = TotalBet(roulette) > 0;
        _default->SetActive(!isOpen && !isAnySet);
        _bet->SetActive(isOpen);
        _total->SetActive(!isOpen && isAnySet);
        // Independent of the three panels: it is switched on beside whichever of them is shown.
        _blocker->SetActive(roulette.isBlockUi());
    }

    DataGroup<RouletteEntity, BetComponent> Bets{*this, &PanelsHolderView::Show, AddedOrRemoved};
    DataGroup<RouletteEntity, BlockUiComponent> Running{*this, &PanelsHolderView::Show, AddedOrRemoved};

    ObjectRef _default, _bet, _total, _blocker;
};

/// The bet that is being laid.
class BetPanelView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void UpdatedBet() {
        const std::int64_t amount = Bet->DraftBet;
        // Read without a check: TouchSpot opens no bet before the limits exist.
        const BetPropsComponent& props = C().roulette().betProps();
        _amount->text(ToBalanceFormat(amount));
        // The same limits at which ChangeBet stops. With a range of 10 to 400, minus is off at 10
        // and plus at 400, so an enabled key can still move the draft.
        _plus->interactable(amount < props.MaxBet);
        _minus->interactable(amount > props.MinBet);
    }

    // The filter lets only the open bet through. When it is set or cancelled, the last amount
    // stays in the text, but PanelsHolderView hides the panel.
    DataGroup<RouletteEntity, BetComponent> Bet{*this, &BetPanelView::UpdatedBet, ecs::GroupEvent::Added,
                                                [](const RouletteEntity& bet) { return bet.bet().IsEditing; }};

    engine::Ref<engine::Text> _amount;
    Key _plus, _minus;
};

/// All bets together. After a spin they can be played again.
class TotalBetPanelView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override { Show(); }
    void Show() {
        const bool isFree = !C().roulette().isBlockUi();
        _amount->text(ToBalanceFormat(TotalBet(C().roulette())));
        // The response decides which keys are offered: before a spin only spin, after it rebet and
        // clear. While the table is blocked none works, even if the number is already known.
        _spin->interactable(isFree && !Result);
        _rebet->interactable(isFree && Result);
        _clear->interactable(isFree && Result);
    }

    DataGroup<RouletteEntity, BetComponent> Bets{*this, &TotalBetPanelView::Show, AddedOrRemoved};
    DataGroup<RouletteEntity, BlockUiComponent> Running{*this, &TotalBetPanelView::Show, AddedOrRemoved};
    // Used as a yes or no only; the number and the amounts are shown elsewhere.
    DataGroup<RouletteEntity, RoulettePlayResponseComponent> Result{*this, &TotalBetPanelView::Show, AddedOrRemoved};

    engine::Ref<engine::Text> _amount;
    Key _spin, _rebet, _clear;
};

// Pairs the names of the scene's parts with the fields that refer to them. A renamed part must be
// renamed here as well.
const engine::ComponentClass MiniRouletteView::type = engine::Describe<MiniRouletteView>(
    "MiniRouletteView", {{"game", &MiniRouletteView::_game}, {"paytable", &MiniRouletteView::_paytable}}, {},
    &ReactiveViewBase::type);
const engine::ComponentClass PanelsHolderView::type =
    engine::Describe<PanelsHolderView>("PanelsHolderView",
                                       {{"default", &PanelsHolderView::_default},
                                        {"bet", &PanelsHolderView::_bet},
                                        {"total", &PanelsHolderView::_total},
                                        {"blocker", &PanelsHolderView::_blocker}},
                                       {}, &ReactiveViewBase::type);
const engine::ComponentClass BetPanelView::type = engine::Describe<BetPanelView>(
    "BetPanelView",
    {{"amount", &BetPanelView::_amount}, {"plus", &BetPanelView::_plus}, {"minus", &BetPanelView::_minus}}, {},
    &ReactiveViewBase::type);
const engine::ComponentClass TotalBetPanelView::type =
    engine::Describe<TotalBetPanelView>("TotalBetPanelView",
                                        {{"amount", &TotalBetPanelView::_amount},
                                         {"spin", &TotalBetPanelView::_spin},
                                         {"rebet", &TotalBetPanelView::_rebet},
                                         {"clear", &TotalBetPanelView::_clear}},
                                        {}, &ReactiveViewBase::type);

const ViewInput page(ViewsLookup::MiniRouletteViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::MiniRouletteView;
    // The handlers only set the flag; the group in MiniRouletteView then swaps the two objects.
    on.OnClick(PaytableButton, [&] { contexts.roulette().isRouletteShowPaytable(true); });
    on.OnClick(PaytableBackButton, [&] { contexts.roulette().isRouletteShowPaytable(false); });
});

// Each handler block opens its own namespace of button names, so ClearBtn here is not the one of
// the total panel: this one removes the open bet, that one clears the table.
const ViewInput bet(ViewsLookup::BetPanelViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::BetPanelView;
    RouletteContext& roulette = contexts.roulette();
    // Only the sign of the direction counts; the size of the step comes from the limits.
    on.OnClick(PlusButton, [&] { ChangeBet(roulette, 1); });
    on.OnClick(MinusButton, [&] { ChangeBet(roulette, -1); });
    on.OnClick(SetBtn, [&] { SetBet(roulette); });
    on.OnClick(CancelBtn, [&] { CancelBet(roulette); });
    on.OnClick(ClearBtn, [&] { RemoveBet(roulette); });
});

const ViewInput total(ViewsLookup::TotalBetPanelViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::TotalBetPanelView;
    // Both keys do the same: Spin drops the old response and leaves the chips, which is all that
    // playing them again takes.
    for (const int key : {SpinBtn, RebetBtn}) on.OnClick(key, [&] { Spin(contexts); });
    on.OnClick(ClearBtn, [&] { ClearTable(contexts.roulette()); });
});

}  // namespace
}  // namespace game
