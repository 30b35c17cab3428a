/*
 * Shows a widget with a countdown while game info holds a sale, and opens that sale's popup on a
 * click. The view follows the sale component by itself, while the input rules below read the
 * contexts when the button is pressed. If the popup can't be shown yet, a bubble tells the player.
 */
#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "economy/sales/SpecialSales.h"
#include "engine/scene/Fields.h"
#include "gameinfo/Purchases.h"
#include "popups/Bubbles.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/CountdownView.h"
#include "util/Logger.h"
#include "views/SpecialSalePanelView.h"

namespace game {
namespace {

/// In the lobby, while there is a sale of the week.
class SpecialSalePanelView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameInfoEntity, SpecialSaleComponent> SpecialSale{*this, &SpecialSalePanelView::UpdatedSpecialSale,
                                                                AddedOrRemoved};

private:
    // Called both when a sale is added and when it is removed, so it must look before reading the
    // end time.
    void UpdatedSpecialSale() {
        _root->SetActive(bool(SpecialSale));
        if (SpecialSale) _time->CountTo(TimestampToDateTime(SpecialSale->ExpiresOn));
    }

    engine::Ref<engine::SceneObject> _root;
    engine::Ref<CountdownView> _time;
};

const engine::ComponentClass SpecialSalePanelView::type = engine::Describe<SpecialSalePanelView>(
    "SpecialSalePanelView", {{"root", &SpecialSalePanelView::_root}, {"time", &SpecialSalePanelView::_time}}, {},
    &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::SpecialSalePanelViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::SpecialSalePanelView::SpecialSaleWidgetButton, [&] {
        GameInfoContext& gameInfo = contexts.gameInfo();
        // A click may come after the sale has ended or while its popup is up; both are ignored.
        if (IsShowingNow(contexts.popup(), GetSpecialSalePopupAlias(gameInfo)) || !gameInfo.hasSpecialSale()) return;
        // A sale is known to exist here, so false means that its picture is missing and it is not
        // an extended one.
        if (ShowTimedSpecialSale(contexts)) return;
        ShowInfoBubble(contexts.popup(), "No resources for special sale!");
        Log().Warning("can't show popup - no resources");
    });
});

}  // namespace
}  // namespace game
