/*
 * Reports the opening of the coin store and the taps on its buy, item and close buttons, with the
 * store's id and the place the player came from.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/GameInfo.h"
#include "popups/EconomyPopup.h"
#include "views/StorePopupItemView.h"
#include "views/StorePopupView.h"

namespace game {

// StoreId and Source read these two components without a check, so every row that uses them needs
// this condition.
static bool HasStore(Contexts& contexts) {
    return contexts.gameInfo().hasStore() && contexts.gameInfo().hasCoinsStoreSource();
}

static std::string StoreId(Contexts& contexts) { return std::to_string(contexts.gameInfo().store().Id); }

static BIAttributes Source(Contexts& contexts) {
    return {{"purchaseLocation", contexts.gameInfo().coinsStoreSource().Source}};
}

void CoinStoreBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(events, contexts, "Buy Panel",
              {
                  {Opened(EconomyPopup::Store, HasStore), "Show", StoreId, Source},
                  {Clicked(StorePopupViewName, StorePopupView::Buy, HasStore), "Click", StoreId, Source},
                  {Clicked(StorePopupItemViewName, StorePopupItemView::BuyItem, HasStore), "Click", StoreId, Source},
                  {Clicked(StorePopupViewName, StorePopupView::Close, HasStore), "Closed", StoreId, Source},
              });
}

}  // namespace game
