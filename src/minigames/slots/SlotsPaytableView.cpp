/*
 * Fills the paytable from the slots context: a change to the pay entries rewrites the rows, and a
 * change to the free spins settings rewrites the sentence about the scatter. The back button hides
 * nothing itself. It clears isSlotsShowPaytable, and SlotsView, which listens to that flag, puts
 * the machine back in place.
 */
#include "app/DataGroup.h"
#include "contexts/Slots.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "views/SlotsPaytableView.h"

namespace game {
namespace {

/// What the symbols pay. The scatter comes last and has no row: it gives free spins.
class SlotsPaytableView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void UpdatedSymbols() {
        int row = 0;
        for (const SlotsEntity& entity : C().slots().GetGroup(SlotsMatcher::SlotsPaytableItem()).entities()) {
            // Entities and rows are paired by position, so the order of the group decides which
            // row an entry lands in. With five rows and six entries the sixth is dropped here,
            // before Child is asked for a row that isn't there.
            if (row == _rows->childCount()) break;
            const engine::SceneObject& shown = *_rows->Child(row++);
            shown.Find("X2Value")->GetComponent<engine::Text>()->text(Format("{0}", entity.slotsPaytableItem().X2));
            shown.Find("X3Value")->GetComponent<engine::Text>()->text(Format("{0}", entity.slotsPaytableItem().X3));
        }
    }
    void UpdatedFreeSpins() {
        _freeSpins->text(Format("One scatter on each\nreel triggers {0} free\nspins", FreeSpins->Amount));
    }

    DataGroup<SlotsEntity, SlotsPaytableItemComponent> Symbols{*this, &SlotsPaytableView::UpdatedSymbols};
    DataGroup<SlotsEntity, SlotsFreeSpinsConfigComponent> FreeSpins{*this, &SlotsPaytableView::UpdatedFreeSpins};

    engine::Ref<engine::SceneObject> _rows;
    engine::Ref<engine::Text> _freeSpins;
};

const engine::ComponentClass SlotsPaytableView::type = engine::Describe<SlotsPaytableView>(
    "SlotsPaytableView", {{"rows", &SlotsPaytableView::_rows}, {"free-spins", &SlotsPaytableView::_freeSpins}}, {},
    &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::SlotsPaytableViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::SlotsPaytableView::PaytableBackButton,
               [&] { contexts.slots().isSlotsShowPaytable(false); });
});

}  // namespace
}  // namespace game
