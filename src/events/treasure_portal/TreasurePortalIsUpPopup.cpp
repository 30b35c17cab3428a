/*
 * Shows a popup when the event's time is up, as a step of the featured queue, and closes it with
 * its button. The step opens the popup, and the input handler asks for it to be closed, which ends
 * the step.
 */
#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "engine/scene/Fields.h"
#include "gameflow/featured/FeaturedStep.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"

namespace game {
namespace {

class TreasurePortalIsUpPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    // Has to match the alias that the step opens and the button closes.
    PopupAlias GetPopupAlias() const override { return PopupAlias::TreasurePortalIsUpPopup; }
};

const engine::ComponentClass TreasurePortalIsUpPopupView::type =
    engine::Describe<TreasurePortalIsUpPopupView>("TreasurePortalIsUpPopupView", {}, {}, &PopupView::type);

const ViewInput input(ViewsLookup::TreasurePortalIsUpPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::TreasurePortalIsUpPopupView::YesButton,
               [&] { ClosePopup(contexts.popup(), PopupAlias::TreasurePortalIsUpPopup); });
});

const FeaturedStep afterMatch({.Alias = FeaturedQueueStepAlias::TreasurePortalTimeIsUp,
                               .Show =
                                   [](Contexts& contexts) {
                                       OpenPopup(contexts.popup(), PopupAlias::TreasurePortalIsUpPopup);
                                       // Shown, unlike NothingToShow, leaves the step running; the
                                       // alias below tells the queue when it ends.
                                       return FeaturedStepStart::Shown;
                                   },
                               .EndsWhenAskedToClose = {PopupAlias::TreasurePortalIsUpPopup}});

}  // namespace
}  // namespace game
