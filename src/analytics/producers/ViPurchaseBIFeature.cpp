#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/Popup.h"
#include "popups/EconomyPopup.h"
#include "views/UseVirtualItemPopupView.h"

namespace game {

/// The same popup tells that an item is in use.
static bool IsBought(const Moment& moment) {
    return moment.popup->hasUseViPopupInfo() && !moment.popup->useViPopupInfo().ItemUsedState;
}

static BIAttributes DescribeItem(const Moment& moment) { return {{"item_id", moment.popup->useViPopupInfo().ItemId}}; }

/// An item that was just bought, and can be used at once.
void ViPurchaseBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(events, contexts, "vi_purchased",
              {
                  {Opened(EconomyPopup::UseVirtualItem, IsBought), "show", "", DescribeItem},
                  {Clicked(UseVirtualItemPopupViewName, UseVirtualItemPopupView::UseNowBtn), "click", "use_now"},
                  {Clicked(UseVirtualItemPopupViewName, UseVirtualItemPopupView::ContinueBtn), "click", "anywhere"},
                  {Closed(EconomyPopup::UseVirtualItem, IsBought), "close"},
              });
}

}  // namespace game
