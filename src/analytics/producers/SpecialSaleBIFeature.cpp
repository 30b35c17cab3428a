/*
 * Reports special sales across several popups that share one table. Rows do not hold the sale:
 * condition, sale id and attributes each look up the popup that is showing with sale data at that
 * time. IsOpen has to guard each row, because the readers of id and subtype dereference the lookup
 * without a check.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "views/DecoySaleItemView.h"
#include "views/DynamicSpecialSalePopupView.h"
#include "views/ExtendedSpecialSalePopupView.h"
#include "views/SpecialSalePopupView.h"

namespace game {

/// The popup of the sale that shows; null without one.
static const PopupEntity* FindSale(Contexts& contexts) {
    using Is = PopupMatcher;
    // Returns in the first pass, so with several matching popups the first in the group's order is
    // the sale for all readers.
    for (const PopupEntity& popup :
         contexts.popup().GetGroup(Is::AllOf({Is::PopupShowing(), Is::SpecialSaleBiData()})).entities())
        return &popup;
    return nullptr;
}

// The pointer turns into a bool: true if some sale shows, not necessarily the one whose button was
// tapped.
static bool IsOpen(Contexts& contexts) { return FindSale(contexts); }

static std::string SaleId(Contexts& contexts) { return FindSale(contexts)->specialSaleBiData().SpecialSaleId; }

static std::string Subtype(Contexts& contexts) {
    const PopupEntity& sale = *FindSale(contexts);
    // Sale data may be there without the special sale component, which alone knows the subtype;
    // "none" is sent then.
    return sale.hasSpecialSale() ? ToText(sale.specialSale().Subtype) : "none";
}

static BIAttributes DescribeSale(Contexts& contexts) { return {{"special_sale_subtype", Subtype(contexts)}}; }

/// A sale may have several offers.
static BIAttributes DescribeOffer(const Moment& moment) {
    // The id of the touched view tells the offers apart, so this fits just rows for clicks, where
    // the moment has a touch.
    return {{"sub_special_sale_id", moment.touch->ViewId}, {"special_sale_subtype", Subtype(moment.contexts)}};
}

void SpecialSaleBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    // SaleId takes the place where other tables put a fixed name, so the id is worked out for each
    // event.
    const auto show = [](PopupAlias popup) { return EventRow{Opened(popup, IsOpen), "Show", SaleId, DescribeSale}; };
    const auto buy = [](int view, int button) {
        return EventRow{Clicked(view, button, IsOpen), "Click", SaleId, DescribeOffer};
    };
    // "Closed" stands for a tap on the close button; no row here listens for the popup closing by
    // itself.
    const auto close = [](int view, int button) {
        return EventRow{Clicked(view, button, IsOpen), "Closed", SaleId, DescribeSale};
    };
    AddEvents(events, contexts, "Special Sale",
              {
                  show(EconomyPopup::SpecialSale),
                  show(EconomyPopup::DynamicSpecialSale),
                  show(EconomyPopup::ExtendedSpecialSale),
                  buy(SpecialSalePopupViewName, SpecialSalePopupView::Buy),
                  buy(DynamicSpecialSalePopupViewName, DynamicSpecialSalePopupView::Buy),
                  buy(DecoySaleItemViewName, DecoySaleItemView::Buy),
                  close(SpecialSalePopupViewName, SpecialSalePopupView::Close),
                  close(DynamicSpecialSalePopupViewName, DynamicSpecialSalePopupView::Close),
                  close(ExtendedSpecialSalePopupViewName, ExtendedSpecialSalePopupView::CloseButton),
              });
}

}  // namespace game
