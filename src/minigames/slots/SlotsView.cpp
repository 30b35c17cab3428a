/*
 * Draws the slot machine from the components of the slots context and turns its buttons into calls
 * that change bets, lines and spins. Each DataGroup in SlotsView ties a component to the method
 * that redraws what depends on it. UpdatedSpin reacts to the progress of a spin, while
 * UpdatedReels follows the symbols and the turn of the reels as they move. They share _won:
 * UpdatedSpin fills it with the lines won, and UpdatedReels lights the cells on them.
 */
#include <algorithm>
#include <vector>

#include "app/DataGroup.h"
#include "contexts/Slots.h"
#include "engine/animation/Tween.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "minigames/SlotsIconsState.h"
#include "minigames/slots/Bets.h"
#include "minigames/slots/Spins.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/SlotsView.h"

namespace game {
namespace {

/// A cell of a reel.
class SlotsReelIcon final : public engine::Component {
public:
    static const engine::ComponentClass type;

    /// Symbols go by their numbers.
    void SetImage(int symbol, SlotsIconsState state) {
        // A moving reel changes in every frame, and each change comes here for each of its cells;
        // only a new symbol or state gets past this line to look up sprites. The pair starts with
        // symbol 0, which AnySymbol doesn't draw, so a first random symbol is always shown.
        if (std::exchange(_shown, {symbol, state}) == std::pair(symbol, state)) return;
        const std::string picture = "slots/" + std::to_string(symbol);
        _image->object().SetActive(state != SlotsIconsState::Spin);
        _image->sprite(engine::Sprite::Find(picture));
        _blurred->object().SetActive(state == SlotsIconsState::Spin);
        _blurred->sprite(engine::Sprite::Find(picture + "-blur"));
        _glow->object().SetActive(state == SlotsIconsState::Win);
        _glow->sprite(engine::Sprite::Find(picture + "-glow"));
        _sparkles->SetActive(state == SlotsIconsState::Win);
    }

    float height() const { return _height; }
    void MoveDown(float way) {
        engine::Vector3 place = transform().localPosition();
        // Counted from the place at rest and not from the last one, so repeated calls don't add
        // up. OnCreated has to note that height before the first move.
        place.y = _height - way;
        transform().localPosition(place);
    }

private:
    void OnCreated() override { _height = transform().localPosition().y; }

    engine::Ref<engine::Image> _image, _blurred, _glow;
    engine::Ref<engine::SceneObject> _sparkles;
    std::pair<int, SlotsIconsState> _shown;
    /// At rest.
    float _height = 0;
};

/// The slot machine, or its price list in its place.
class SlotsView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    static constexpr int ReelsAmount = 3, CellsAmount = 4;
    static constexpr float PreviewTime = 1, ReboundTime = .16f, Rebound = .06f;

    void ViewDisable() override {
        _preview.End();
        // A preview that is cut short leaves its lines lit, so they are set back to those of the
        // last win, or to none.
        ShowThreads(_won);
    }

    void UpdatedPaytable() {
        _machine->SetActive(!Paytable);
        _paytable->SetActive(bool(Paytable));
    }

    void UpdatedStake() {
        SlotsContext& slots = C().slots();
        if (slots.hasBetsCalculated()) _bet->text(ToBalanceFormat(slots.betsCalculated().Bet));
        _total->text(ToBalanceFormat(TotalBet(slots)));
        _raiseBet->interactable(CanStepBet(slots, 1));
        _lowerBet->interactable(CanStepBet(slots, -1));
        _raiseLine->interactable(CanStepLines(slots, 1));
        _lowerLine->interactable(CanStepLines(slots, -1));
        _maxBet->interactable(CanSetMaxBet(slots));
    }

    /// Other lines are shown for a moment. The first change after a win only ends its show.
    void UpdatedLines() {
        UpdatedStake();
        const int amount = Lines->Amount, before = std::exchange(_linesShown, amount);
        _lines->text(std::to_string(amount));
        // Two neighbouring pips belong to one line: with 3 lines, pips 0 to 5 are lit.
        for (int pip = 0; pip < _pips->childCount(); ++pip)
            for (const char* part : {"CircleActive", "WhiteText"})
                _pips->Child(pip)->Find(part)->SetActive(pip / 2 < amount);
        // No preview for the first amount, which only fills the view (_linesShown is still 0), for
        // an unchanged one, or during a spin.
        if (!before || before == amount || IsSpinInProgress(C().slots())) return;
        if (!std::exchange(_won, {}).empty()) return;
        // _won is empty here, so cells still drawn as winning go back to idle before the preview.
        UpdatedReels();
        std::vector<int> played(amount);
        std::ranges::generate(played, [line = 0]() mutable { return ++line; });
        ShowThreads(played);
        _preview = engine::Stage::current().After(PreviewTime, [this] { ShowThreads({}); });
    }

    void UpdatedRun() {
        SlotsContext& slots = C().slots();
        const bool isSpinning = IsSpinInProgress(slots), isFree = HasAnyFreeSpins(slots);
        _spin->text(isSpinning ? "Stop" : "Spin");
        _lamp->SetActive(isFree);
        _tooltip->SetActive(!isSpinning || IsAutoSpins(slots));
        // The amount is read only when one of the two holds, and each of them requires that the
        // component exists with spins left. If both hold, the free spins are named.
        _tooltipText->text(isFree || IsAutoSpins(slots) ? Format(isFree ? "Freespins:\n{0}" : "Autospins:\n{0}",
                                                                 slots.slotsAutoSpinAmount().Amount)
                                                        : "HOLD FOR\nAUTO SPIN");
        UpdatedStake();
    }

    void UpdatedSpin() {
        UpdatedRun();
        SlotsContext& slots = C().slots();
        // Emptied first, so a running spin shows no win: a result that is already known stays
        // hidden until the spin is over. The threads and cells below are drawn from this list, so
        // it has to be filled before them.
        _won.clear();
        std::int64_t won = 0;
        if (!IsSpinInProgress(slots) && slots.hasSlotsSpinResult()) {
            won = slots.slotsSpinResult().WinAmount;
            for (const SlotsLine& line : slots.slotsSpinResult().WinLines) _won.push_back(line.Index);
        }
        _win->object().parent()->SetActive(won > 0);
        _win->text(Format("+{0}", ToBalanceFormat(won)));
        _preview.End();
        ShowThreads(_won);
        UpdatedReels();
    }

    void ShowThreads(const std::vector<int>& lines) {
        for (int line = 1; line <= _threads->childCount(); ++line)
            _threads->Child(line - 1)->SetActive(std::ranges::count(lines, line));
    }

    void UpdatedReels() {
        for (const SlotsEntity& entity : C().slots().GetGroup(SlotsMatcher::SlotsReel()).entities()) {
            const auto& [id, symbols, turn] = entity.slotsReel();
            // A reel that waits for its start delay still looks at rest.
            const bool isTurning = entity.hasSlotsReelSpinning() && entity.slotsReelSpinning().Delay <= 0;
            // Speeds 0 and 1 are blurred. In a full run speed 2 begins at count 17, just as the
            // first of the final symbols comes in, so those are seen sharp; a reel stopped early
            // while fast keeps its speed and stays blurred until it halts.
            const bool isFast = isTurning && entity.slotsReelSpinning().CurrentSpeed < 2;
            for (int cell = 0; cell < CellsAmount; ++cell)
                Icon(id, cell).SetImage(symbols[cell], isFast             ? SlotsIconsState::Spin
                                                       : HasWon(id, cell) ? SlotsIconsState::Win
                                                                          : SlotsIconsState::Idle);
            Turn(id, turn);
            // Stores the new state and compares it with the old, so the rebound starts once, on
            // the change from turning to still, and not on later updates.
            if (std::exchange(_isTurning[id], isTurning) && !isTurning) GiveWay(id);
        }
    }

    /// Wood does, a little.
    void GiveWay(int reel) {
        // Only the icons move; the turn kept in the reel's entity stays as it is. With cells 100
        // apart, a share of 1 is 6 down.
        const auto turn = [this, reel](float share) { Turn(reel, Rebound * share); };
        engine::StartTween(object(), {{ReboundTime, turn, engine::Ease::OutQuad, true}});
    }

    SlotsReelIcon& Icon(int reel, int cell) {
        // Collected on first use and kept. The icons must follow each other row by row, from left
        // to right: reel 1 in cell 2 is number 7.
        if (_icons.empty()) _icons = _reels->GetComponentsInChildren<SlotsReelIcon>(true);
        return *_icons[cell * ReelsAmount + reel];
    }

    bool HasWon(int reel, int cell) const {
        return std::ranges::any_of(_won, [=](int line) { return LinesInWheels[line - 1][reel] == cell; });
    }

    /// By a share of the way from one cell to the next.
    void Turn(int reel, float share) {
        // The distance between the first two cells at rest serves for all four, so they have to be
        // evenly spaced. With cells 100 apart, a share of .5 moves each of them 50 down.
        const float way = share * (Icon(reel, 0).height() - Icon(reel, 1).height());
        for (int cell = 0; cell < CellsAmount; ++cell) Icon(reel, cell).MoveDown(way);
    }

    template <class TComponent>
    using Group = DataGroup<SlotsEntity, TComponent>;
    // The flag carries no value, it is there or not, so its removal has to be heard as well: that
    // is how the machine comes back.
    Group<SlotsShowPaytableComponent> Paytable{*this, &SlotsView::UpdatedPaytable, AddedOrRemoved};
    Group<BetsCalculatedComponent> Bets{*this, &SlotsView::UpdatedStake};
    Group<PlayerBalanceComponent> Balance{*this, &SlotsView::UpdatedStake};
    Group<LinesAmountComponent> Lines{*this, &SlotsView::UpdatedLines};
    Group<SlotsAutoSpinComponent> AutoSpin{*this, &SlotsView::UpdatedRun, AddedOrRemoved};
    Group<SlotsAutoSpinAmountComponent> SpinsLeft{*this, &SlotsView::UpdatedRun, AddedOrRemoved};
    Group<SlotsSpinInProgressComponent> Spin{*this, &SlotsView::UpdatedSpin};
    Group<SlotsReelComponent> Reel{*this, &SlotsView::UpdatedReels};

    engine::Ref<engine::SceneObject> _machine, _paytable, _reels, _threads, _pips, _lamp, _tooltip;
    engine::Ref<engine::Text> _lines, _bet, _total, _win, _tooltipText, _spin;
    engine::Ref<engine::Selectable> _raiseBet, _lowerBet, _raiseLine, _lowerLine, _maxBet;
    /// Those above the window, then its rows.
    std::vector<SlotsReelIcon*> _icons;
    /// The lines that the last spin has won.
    std::vector<int> _won;
    int _linesShown = 0;
    bool _isTurning[ReelsAmount] = {};
    engine::Subscription _preview;
};

const engine::ComponentClass SlotsReelIcon::type =
    engine::Describe<SlotsReelIcon>("SlotsReelIcon", {{"image", &SlotsReelIcon::_image},
                                                      {"blurred", &SlotsReelIcon::_blurred},
                                                      {"glow", &SlotsReelIcon::_glow},
                                                      {"sparkles", &SlotsReelIcon::_sparkles}});
const engine::ComponentClass SlotsView::type = engine::Describe<SlotsView>("SlotsView",
                                                                           {{"machine", &SlotsView::_machine},
                                                                            {"paytable", &SlotsView::_paytable},
                                                                            {"reels", &SlotsView::_reels},
                                                                            {"threads", &SlotsView::_threads},
                                                                            {"pips", &SlotsView::_pips},
                                                                            {"lamp", &SlotsView::_lamp},
                                                                            {"lines", &SlotsView::_lines},
                                                                            {"bet", &SlotsView::_bet},
                                                                            {"total", &SlotsView::_total},
                                                                            {"win", &SlotsView::_win},
                                                                            {"tooltip", &SlotsView::_tooltip},
                                                                            {"tooltip-text", &SlotsView::_tooltipText},
                                                                            {"spin", &SlotsView::_spin},
                                                                            {"raise-bet", &SlotsView::_raiseBet},
                                                                            {"lower-bet", &SlotsView::_lowerBet},
                                                                            {"raise-line", &SlotsView::_raiseLine},
                                                                            {"lower-line", &SlotsView::_lowerLine},
                                                                            {"max-bet", &SlotsView::_maxBet}},
                                                                           {}, &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::SlotsViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::SlotsView;
    SlotsContext& slots = contexts.slots();
    on.OnClick(PaytableButton, [&] { slots.isSlotsShowPaytable(true); });
    on.OnClick(MaxBetButton, [&] { SetMaxBet(slots); });
    on.OnClick(MinusBetButton, [&] { StepBet(slots, -1); });
    on.OnClick(PlusBetButton, [&] { StepBet(slots, 1); });
    on.OnClick(MinusLineButton, [&] { StepLines(slots, -1); });
    on.OnClick(PlusLineButton, [&] { StepLines(slots, 1); });
    // Both ends of the press are needed here, not a click, since a tap and a held button do
    // different things.
    on.On(InputEventType::PointerDown, SpinButton, [&] { PressSpin(slots); });
    on.On(InputEventType::PointerUp, SpinButton, [&] { ReleaseSpin(slots); });
});

}  // namespace
}  // namespace game
