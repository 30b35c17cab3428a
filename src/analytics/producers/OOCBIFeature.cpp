/*
 * Reports the showing, buying, closing and disappearance of the out-of-coins popup. All but the
 * last also describe the offered item, read from the popup entity.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/Popup.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "views/OutOfCoinsPopupView.h"

namespace game {

static BIAttributes DescribeOffer(Contexts& contexts) {
    const PopupEntity* popup = GetPopupEntity(contexts.popup(), EconomyPopup::OutOfCoins);
    // Without a popup or a store item the row is sent with no attributes. A popup that has a store
    // item must also have its oOCCallPoint, which is read unchecked.
    if (!popup || !popup->hasStoreItem()) return {};
    return {{"item_id", popup->storeItem().Id}, {"OOC_case", popup->oOCCallPoint().OutOfCoinsSituation}};
}

/// Out of coins, and what was offered for it.
void OOCBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(events, contexts, "out_of_coins",
              {
                  {Opened(EconomyPopup::OutOfCoins), "show", "", DescribeOffer},
                  {Clicked(OutOfCoinsPopupViewName, OutOfCoinsPopupView::BuyButton), "click", "buy", DescribeOffer},
                  {Clicked(OutOfCoinsPopupViewName, OutOfCoinsPopupView::CloseButton), "click", "close", DescribeOffer},
                  {Closed(EconomyPopup::OutOfCoins), "close"},
              });
}

}  // namespace game
