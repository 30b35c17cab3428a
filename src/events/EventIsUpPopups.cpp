/*
 * Tells the player that a heist or a treasure portal is over. For each of the two events, one
 * popup alias ties together a view class, a button handler that closes the popup and a step of the
 * featured queue that opens it. The step reports itself as shown at once and ends when its popup
 * is asked to close, which is what a click on the button does.
 */
#include "contexts/Contexts.h"
#include "engine/scene/Fields.h"
#include "gameflow/featured/FeaturedStep.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/HeistIsUpPopupView.h"
#include "views/TreasurePortalIsUpPopupView.h"

namespace game {
namespace {

/// An event is over.
template <PopupAlias alias>
class EventIsUpPopupView final : public PopupView {
public:
    PopupAlias GetPopupAlias() const override { return alias; }
};

template <PopupAlias alias>
engine::ComponentClass DescribeView(std::string_view name) {
    return engine::Describe<EventIsUpPopupView<alias>>(name, {}, {}, &PopupView::type);
}

const engine::ComponentClass views[] = {
    DescribeView<EventsPopup::HeistIsUpPopup>("HeistIsUpPopupView"),
    DescribeView<EventsPopup::TreasurePortalIsUpPopup>("TreasurePortalIsUpPopupView"),
};

template <PopupAlias alias, int button>
void CloseOnClick(Contexts& contexts, HandleViewInputSystem& on) {
    // The handler keeps a reference to the contexts, so these must outlive it. The alias and the
    // button are template arguments and need no capture.
    on.OnClick(button, [&] { ClosePopup(contexts.popup(), alias); });
}

const ViewInput heistInput(ViewsLookup::HeistIsUpPopupViewName,
                           CloseOnClick<EventsPopup::HeistIsUpPopup, ViewsLookup::HeistIsUpPopupView::YesButton>);
const ViewInput portalInput(
    ViewsLookup::TreasurePortalIsUpPopupViewName,
    CloseOnClick<EventsPopup::TreasurePortalIsUpPopup, ViewsLookup::TreasurePortalIsUpPopupView::YesButton>);

template <PopupAlias alias>
FeaturedStepStart Show(Contexts& contexts) {
    OpenPopup(contexts.popup(), alias);
    return FeaturedStepStart::Shown;
}

// Show and EndsWhenAskedToClose must name the same popup. Otherwise the step would wait for the
// end of a popup that it hasn't opened.
const FeaturedStep heistStep({.Alias = FeaturedQueueStepAlias::HeistTimeIsUp,
                              .Show = Show<EventsPopup::HeistIsUpPopup>,
                              .EndsWhenAskedToClose = {EventsPopup::HeistIsUpPopup}});
const FeaturedStep portalStep({.Alias = FeaturedQueueStepAlias::TreasurePortalTimeIsUp,
                               .Show = Show<EventsPopup::TreasurePortalIsUpPopup>,
                               .EndsWhenAskedToClose = {EventsPopup::TreasurePortalIsUpPopup}});

}  // namespace
}  // namespace game
