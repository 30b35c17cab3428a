/*
 * Turns purchases into analytics events by two routes. Reactions to components send "Purchase"
 * events for the start and the outcome, while tables of rows tied to popups send what the player
 * sees and taps. The outcome and the progress bubble both look up the purchase in progress by
 * product id, so their details depend on that component still being there. The result popup needs
 * no such lookup: its own success flag picks the table that reports it.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "gameinfo/Purchases.h"
#include "popups/EconomyPopup.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "views/PurchaseResultPopupView.h"

namespace game {

// The result names just the product, so store id and price come from the purchase in progress with
// the same id. A result without such a purchase sends nothing.
static void ReportResult(Contexts& contexts, const PurchasedProductComponent& product) {
    const PurchaseInProgressComponent* purchase = GetPurchaseInProgress(contexts.gameInfo(), product.Id);
    if (!purchase) return;
    if (product.IsSuccessful) {
        ReportEvent(contexts.bI(), "Purchase", "Success", purchase->StoreId, {{"price", purchase->PriceUsd}});
        return;
    }
    // A cancel by the user goes out as "Cancelled", whatever else went wrong as "Failed".
    ReportEvent(contexts.bI(), "Purchase",
                product.FailureReason == StoreFailureReason::UserCancelled ? "Cancelled" : "Failed", purchase->StoreId,
                {{"price", purchase->PriceUsd},
                 {"receipt", product.Receipt},
                 {"error", product.FailureReason},
                 {"reason", product.FailureReason}});
}

/// The same popup waits for other things, too.
static bool IsForPurchase(const Moment& moment) {
    // The text must match to the letter: if the message is reworded where the popup is made, both
    // bubble events stop.
    return moment.popup->hasInfoMessage() && moment.popup->infoMessage().Message == "Your purchase is in progress";
}

/// Often the shop's sheet is there first, and the popup never shows.
static bool HasShownForPurchase(const Moment& moment) {
    return IsForPurchase(moment) && moment.popup->isPopupShowing();
}

// Sends the same four keys in each case. With no product id on the popup, or no purchase known for
// it, a default-constructed component supplies the values.
static BIAttributes DescribePurchase(const Moment& moment) {
    const std::string product = moment.popup->hasPurchaseProductId() ? moment.popup->purchaseProductId().Value : "";
    const PurchaseInProgressComponent* known = GetPurchaseInProgress(moment.contexts.gameInfo(), product);
    const PurchaseInProgressComponent purchase = known ? *known : PurchaseInProgressComponent();
    return {{"product_id", purchase.ProductId},
            {"item_id", purchase.ItemId},
            {"source", purchase.Source},
            {"source_id", purchase.StoreId}};
}

// A template argument rather than a captured value, because ResultRows takes a plain function
// pointer, which cannot carry state.
template <bool isSuccess>
static bool IsResult(const Moment& moment) {
    // Not each moment brings its popup along; without one, the purchase result popup is looked up
    // by its alias.
    const PopupEntity* popup =
        moment.popup ? moment.popup : GetPopupEntity(moment.contexts.popup(), EconomyPopup::PurchaseResult);
    return popup && popup->hasPurchaseResultPopup() && popup->purchaseResultPopup().Success == isSuccess;
}

// Both result tables share these rows. They watch the same popup and buttons, and the condition
// keeps each row quiet when the popup's outcome belongs to the other table.
static std::vector<EventRow> ResultRows(bool (*isResult)(const Moment&)) {
    using namespace ViewsLookup;
    return {
        {Opened(EconomyPopup::PurchaseResult, isResult), "show"},
        {Clicked(PurchaseResultPopupViewName, PurchaseResultPopupView::OkButton, isResult), "click", "ok"},
        {Clicked(PurchaseResultPopupViewName, PurchaseResultPopupView::CloseButton, isResult), "click", "close"},
        {Pressed(PurchaseResultPopupViewName, PurchaseResultPopupView::ContactButton, isResult), "click", "contact_us"},
        {Closed(EconomyPopup::PurchaseResult, isResult), "close"},
    };
}

/// A purchase, from the first tap to what came of it.
void PurchaseBIFeature(ecs::Feature& events, Contexts& contexts) {
    events.On("TrackPurchaseBeginSystem", contexts.gameInfo(), {GameInfoMatcher::PurchaseInProgress()},
              [&](const GameInfoEntity& entity) {
                  const PurchaseInProgressComponent& purchase = entity.purchaseInProgress();
                  ReportEvent(contexts.bI(), "Purchase", "Started", purchase.StoreId, {{"price", purchase.PriceUsd}});
              });
    // The lambda holds the contexts by reference, so they must outlive the feature.
    events.On("TrackPurchaseResultSystem", contexts.purchases(), {PurchasesMatcher::PurchasedProduct()},
              [&](const PurchasesEntity& entity) { ReportResult(contexts, entity.purchasedProduct()); });
    AddEvents(events, contexts, "purchase_progress_bubble",
              {
                  {Opened(GamePopup::Waiting, IsForPurchase), "show", "", DescribePurchase},
                  {Closed(GamePopup::Waiting, HasShownForPurchase), "close", "", DescribePurchase},
              });
    AddEvents(events, contexts, "purchase_successful", ResultRows(IsResult<true>));
    AddEvents(events, contexts, "purchase_unsuccessful", ResultRows(IsResult<false>));
}

}  // namespace game
