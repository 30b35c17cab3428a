/*
 * Shows the number of pickaxes and the event's countdown on a button, and enters the portal when
 * it is clicked. Data reach the fields through a reactive group on the event entity, while the
 * click goes through an input handler that doesn't touch the view.
 */
#include "app/DataGroup.h"
#include "contexts/TreasurePortal.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "events/treasure_portal/TreasurePortal.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/CountdownView.h"
#include "views/TreasurePortalButtonView.h"

namespace game {
namespace {

/// The way to the portal, with the pickaxes that the player has.
class TreasurePortalButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // UpdatedConfig reads both components, so the group names both, and the two fields are
    // refreshed together.
    DataGroup<TreasurePortalEntity, CollectedItemsComponent, CriticalDurationComponent> Config{
        *this, &TreasurePortalButtonView::UpdatedConfig};

private:
    void UpdatedConfig() {
        _quantityField->text(std::to_string(Config->Amount));
        _timer->alertFrom(Config.Get<CriticalDurationComponent>().From);
    }

    engine::Ref<engine::Text> _quantityField;
    engine::Ref<CountdownView> _timer;
};

const engine::ComponentClass TreasurePortalButtonView::type = engine::Describe<TreasurePortalButtonView>(
    "TreasurePortalButtonView",
    {{"quantity", &TreasurePortalButtonView::_quantityField}, {"time", &TreasurePortalButtonView::_timer}}, {},
    &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::TreasurePortalButtonViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::TreasurePortalButtonView::TreasurePortalButton,
               [&] { EnterTreasurePortal(contexts, ActionSource::DirectButton); });
});

}  // namespace
}  // namespace game
