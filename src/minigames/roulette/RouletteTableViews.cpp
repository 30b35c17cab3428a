/*
 * Shows the state of the roulette's context on the cloth and turns pointer events over the places
 * for chips into changes of that state. The input handler writes the highlighted mask or passes a
 * touch on to TouchSpot, and the reactive views redraw themselves when a component that they watch
 * is added or removed. The mask is the common key: in digits it names the scene object of a place,
 * and FieldsUnder turns it into the fields to look up by name.
 */
#include "app/DataGroup.h"
#include "contexts/Roulette.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"
#include "minigames/roulette/RouletteBets.h"
#include "minigames/roulette/RouletteTable.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Enum.h"
#include "views/CellView.h"

/// What lies on the roulette's cloth. Its fields are called after their RouletteCellType, the places for chips after
/// their mask.
namespace game {
namespace {

using ObjectRef = engine::Ref<engine::SceneObject>;

/// A place for a chip.
class CellView final : public ViewBase {
public:
    static const engine::ComponentClass type;

private:
    // The input handler at the end parses this id with std::stoi, so the object's name has to be
    // the mask in digits.
    void ViewAwake() override { ViewId = object().name(); }
};

/// The fields that a chip under the pointer would touch.
class HighlightsView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override { UpdatedCells(); }
    /// A pointer that is still on the cloth doesn't tell that it leaves.
    void ViewDisable() override {
        // The exit handler may have removed the component already, hence the question.
        if (C().roulette().hasHighlightCells()) C().roulette().RemoveHighlightCells();
    }

    void UpdatedCells() {
        // All fields go dark first, so nothing of the previous mask stays lit when the pointer
        // moves on or leaves.
        for (engine::SceneObject* field : object().children()) field->SetActive(false);
        if (!Cells) return;
        // A field for which there is no child of that name is passed over.
        for (const RouletteCellType field : FieldsUnder(Cells->Mask))
            if (engine::SceneObject* lit = object().Find(ToText(field))) lit->SetActive(true);
    }

    // Removal has to be watched too, or the last fields would stay lit after the pointer has gone.
    DataGroup<RouletteEntity, HighlightCellsComponent> Cells{*this, &HighlightsView::UpdatedCells, AddedOrRemoved};
};

/// Only the bet that is being laid stands out, with its fields above a shade.
class SelectedCellsView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void UpdatedBets() {
        // The shade is a child of the same object as the copies. It is spared here because it is
        // only switched on and off, while the copies are made anew each time.
        for (engine::SceneObject* child : object().children())
            if (child != _shade.get()) child->DestroyNow();
        const RouletteEntity* open = OpenBet(C().roulette());
        // The pointer serves as the condition: without an open bet it is null and the shade is
        // hidden.
        _shade->SetActive(open);
        if (!open) return;
        // The originals stay under _fields. Their copies go under this object, where the loop
        // above finds and destroys them at the next change.
        for (const RouletteCellType field : FieldsUnder(open->bet().Mask))
            if (const engine::SceneObject* known = _fields->Find(ToText(field))) known->Copy(&object());
    }

    DataGroup<RouletteEntity, BetComponent> Bets{*this, &SelectedCellsView::UpdatedBets, AddedOrRemoved};

    ObjectRef _shade, _fields;
};

/// The chips that were set.
class BetCoinsView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    // All chips are laid anew at a change, so no chip has to be matched with the bet that it once
    // stood for.
    void UpdatedBets() {
        for (engine::SceneObject* chip : _laid->children()) chip->DestroyNow();
        const bool isAnyOpen = OpenBet(C().roulette());
        for (const RouletteEntity& entity : C().roulette().GetGroup(RouletteMatcher::Bet()).entities()) {
            const BetComponent& bet = entity.bet();
            // A bet that is still new has no chip among those that were set.
            if (bet.IsNew) continue;
            engine::SceneObject& chip = _chip->Copy(_laid.get());
            chip.SetActive(true);
            // The places bear the mask in digits, the same name that CellView takes as its id.
            // Each bet that gets here needs a place of that name.
            chip.transform().position(_spots->Find(std::to_string(bet.Mask))->transform().position());
            // While one of three bets is being edited, its chip keeps an alpha of 1 and the other
            // two get .5. With no bet open all have 1.
            chip.GetComponent<engine::CanvasGroup>()->alpha = isAnyOpen && !bet.IsEditing ? .5f : 1;
        }
    }

    DataGroup<RouletteEntity, BetComponent> Bets{*this, &BetCoinsView::UpdatedBets, AddedOrRemoved};

    ObjectRef _chip, _laid, _spots;
};

/// Marks the number on which the ball has stopped, until new chips are laid.
class WinCellView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override { UpdatedResult(); }

    void UpdatedResult() {
        // The result is there while the wheel still turns, so the badge also waits until the block
        // on the interface is gone. Both groups call this method, so either may change first.
        const bool isKnown = Result && !Running;
        _badge->SetActive(isKnown);
        if (!isKnown) return;
        // The cast relies on the cells of the numbers having the number itself as their value: 7
        // gives the cell whose value is 7.
        const auto field = static_cast<RouletteCellType>(Result->Number);
        _badge->transform().position(_fields->Find(ToText(field))->transform().position());
    }

    DataGroup<RouletteEntity, RoulettePlayResponseComponent> Result{*this, &WinCellView::UpdatedResult, AddedOrRemoved};
    DataGroup<RouletteEntity, BlockUiComponent> Running{*this, &WinCellView::UpdatedResult, AddedOrRemoved};

    ObjectRef _badge, _fields;
};

const engine::ComponentClass CellView::type = engine::Describe<CellView>("CellView", {}, {}, &ViewBase::type);
const engine::ComponentClass HighlightsView::type =
    engine::Describe<HighlightsView>("HighlightsView", {}, {}, &ReactiveViewBase::type);
// As the initializer of a static member, this may take pointers to the private fields of the
// class.
const engine::ComponentClass SelectedCellsView::type = engine::Describe<SelectedCellsView>(
    "SelectedCellsView", {{"shade", &SelectedCellsView::_shade}, {"fields", &SelectedCellsView::_fields}}, {},
    &ReactiveViewBase::type);
const engine::ComponentClass BetCoinsView::type = engine::Describe<BetCoinsView>(
    "BetCoinsView", {{"chip", &BetCoinsView::_chip}, {"laid", &BetCoinsView::_laid}, {"spots", &BetCoinsView::_spots}},
    {}, &ReactiveViewBase::type);
const engine::ComponentClass WinCellView::type = engine::Describe<WinCellView>(
    "WinCellView", {{"badge", &WinCellView::_badge}, {"fields", &WinCellView::_fields}}, {}, &ReactiveViewBase::type);

// The handlers outlive this lambda, but what they capture are references to the contexts, which
// therefore have to live as long as the handlers do.
const ViewInput input(ViewsLookup::CellViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using ViewsLookup::CellView::CellArea;
    RouletteContext& roulette = contexts.roulette();
    on.On(InputEventType::PointerEnter, CellArea,
          [&](const InputEventComponent& event) { roulette.ReplaceHighlightCells(std::stoi(event.ViewId)); });
    on.On(InputEventType::PointerExit, CellArea, [&] {
        if (roulette.hasHighlightCells()) roulette.RemoveHighlightCells();
    });
    on.OnClick(CellArea, [&](const InputEventComponent& event) { TouchSpot(contexts, std::stoi(event.ViewId)); });
});

}  // namespace
}  // namespace game
