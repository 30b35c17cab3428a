/*
 * Draws the two sale popups and handles their buttons. SaleView fills in what they share from the
 * sale attached to the popup entity, then calls Show, where each subclass writes its own texts.
 * The input rules at the end find the popup by its alias, start the purchase from the same
 * attached sale, and close it. Nothing here reads the sale from game info, so timed and
 * event-driven sales share these views.
 */
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "contexts/Social.h"
#include "economy/purchases/LocalizedPrice.h"
#include "economy/purchases/PurchaseRequest.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/CountdownView.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/DynamicSpecialSalePopupView.h"
#include "views/SpecialSalePopupView.h"

namespace game {
namespace {

/// One offer with one price.
class SaleView : public PopupView {
public:
    static const engine::ComponentClass type;

protected:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        // Ended before the early return: a hidden popup must not be closed by an old countdown,
        // and an update starts the count afresh.
        _closing.End();
        if (!request.Show || !popup.hasSpecialSale()) return;
        const SpecialSaleComponent& sale = popup.specialSale();
        // Without a picture the image keeps the sprite it has.
        if (popup.hasSpecialSalePopupResources()) _background->sprite(popup.specialSalePopupResources().Back);
        _expires->text(sale.ExpiresTitle);
        // A sale that isn't timed passes a default DateTime instead of its ExpiresOn.
        _timer->CountTo(sale.Type == SpecialSaleType::Timed ? TimestampToDateTime(sale.ExpiresOn) : DateTime());
        // A CloseAfter of 0 leaves the popup open until something else closes it. A timed sale
        // gets no such countdown even with a value set, since its popup is closed when the sale
        // itself ends.
        if (sale.Type == SpecialSaleType::EventDriven && sale.CloseAfter > 0)
            _closing = engine::Stage::current().After(sale.CloseAfter,
                                                      [this] { ClosePopup(C().popup(), GetPopupAlias(), *this); });
        // Comes last, when the shared parts are set, and passes the price as text so that
        // subclasses needn't format it.
        Show(sale, LocalizedPrice(C().social(), sale.Price));
    }

    // Protected because the subclasses word the button differently, one with "Buy for " in front
    // and one with the bare price.
    engine::Ref<engine::Text> _buy;

private:
    // Called only while the popup is being shown and has a sale, so overrides needn't check
    // either. The sale belongs to the popup's component, so the reference is for the length of the
    // call.
    virtual void Show(const SpecialSaleComponent& sale, const std::string& price) = 0;

    engine::Ref<engine::Image> _background;
    engine::Ref<engine::Text> _expires;
    engine::Ref<CountdownView> _timer;
    // Holds the pending close so that the next update can end it.
    engine::Subscription _closing;
};

/// Its picture says all but the title.
class SpecialSalePopupView final : public SaleView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return EconomyPopup::SpecialSale; }

private:
    // With a price of "$4.99" the button reads "Buy for $4.99".
    void Show(const SpecialSaleComponent& sale, const std::string& price) override {
        _title->text(sale.Title);
        _buy->text("Buy for " + price);
    }

    engine::Ref<engine::Text> _title;
};

// Gives the first item of that type, or null if there is none; later ones of the same type are
// passed over. The pointer leads into the sale's own list and is good only as long as that is.
const SpecialSaleItem* Find(const SpecialSaleComponent& sale, SpecialSaleItemType type) {
    const auto item = std::ranges::find(sale.Items, type, &SpecialSaleItem::Type);
    return item == sale.Items.end() ? nullptr : &*item;
}

// Builds the offer from its items instead of relying on a finished picture. Its blocks are
// switched on or off at every call, so that nothing is left over from an earlier sale.
class DynamicSpecialSalePopupView final : public SaleView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return EconomyPopup::DynamicSpecialSale; }

private:
    void Show(const SpecialSaleComponent& sale, const std::string& price) override {
        _buy->text(price);
        const SpecialSaleItem* coins = Find(sale, SpecialSaleItemType::coins);
        // The pointer serves as the condition: without a coins item the amount and both extras are
        // hidden.
        _coins->object().SetActive(coins);
        // The two extras are independent. A CrossAmount of 0 with a Discount of 50 hides the old
        // amount and still shows the percentage.
        _was->SetActive(coins && coins->CrossAmount > 0);
        _more->SetActive(coins && coins->Discount > 0);
        if (coins) {
            _coins->text(ToBalanceFormat(coins->Amount) + " COINS");
            _wasText->text(ToBalanceFormat(coins->CrossAmount));
            _moreText->text(Format("+{0}%", ToPriceFormat(coins->Discount, 1000)));
        }
        const SpecialSaleItem* thing = Find(sale, SpecialSaleItemType::virtualItem);
        _item->SetActive(thing);
        // The block is hidden by now, and there is no item to read from.
        if (!thing) return;
        _itemImage->Show(thing->Image);
        // An Amount of 5 gives "5 GAMES".
        _itemText->text(Format("{0} GAMES", thing->Amount));
    }

    engine::Ref<engine::Text> _coins, _wasText, _moreText, _itemText;
    engine::Ref<engine::SceneObject> _was, _more, _item;
    engine::Ref<UrlImage> _itemImage;
};

// Ties names to the fields they fill. The two subclasses give this type as their base and so list
// only what they add.
const engine::ComponentClass SaleView::type = engine::Describe<SaleView>("SaleView",
                                                                         {{"background", &SaleView::_background},
                                                                          {"buy", &SaleView::_buy},
                                                                          {"expires", &SaleView::_expires},
                                                                          {"timer", &SaleView::_timer}},
                                                                         {}, &PopupView::type);
const engine::ComponentClass SpecialSalePopupView::type = engine::Describe<SpecialSalePopupView>(
    "SpecialSalePopupView", {{"title", &SpecialSalePopupView::_title}}, {}, &SaleView::type);
const engine::ComponentClass DynamicSpecialSalePopupView::type =
    engine::Describe<DynamicSpecialSalePopupView>("DynamicSpecialSalePopupView",
                                                  {{"coins", &DynamicSpecialSalePopupView::_coins},
                                                   {"was", &DynamicSpecialSalePopupView::_was},
                                                   {"was-text", &DynamicSpecialSalePopupView::_wasText},
                                                   {"more", &DynamicSpecialSalePopupView::_more},
                                                   {"more-text", &DynamicSpecialSalePopupView::_moreText},
                                                   {"item", &DynamicSpecialSalePopupView::_item},
                                                   {"item-image", &DynamicSpecialSalePopupView::_itemImage},
                                                   {"item-text", &DynamicSpecialSalePopupView::_itemText}},
                                                  {}, &SaleView::type);

/// The purchase is under way before the popup closes, so that nobody takes that for a no.
void BuySale(Contexts& contexts, PopupAlias alias) {
    // The popup may be gone or without a sale; then nothing is bought, but the close is still
    // asked for.
    const PopupEntity* popup = GetPopupEntity(contexts.popup(), alias);
    // Made from the sale on the popup, so the player buys the one on screen.
    if (popup && popup->hasSpecialSale()) Buy(contexts, SpecialSalePurchaseRequest(contexts, popup->specialSale()));
    ClosePopup(contexts.popup(), alias);
}

// Each popup has its own rules because the alias is fixed in the handlers; both buy through
// BuySale.
const ViewInput plainInput(ViewsLookup::SpecialSalePopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::SpecialSalePopupView::Buy, [&] { BuySale(contexts, EconomyPopup::SpecialSale); });
    on.OnClick(ViewsLookup::SpecialSalePopupView::Close,
               [&] { ClosePopup(contexts.popup(), EconomyPopup::SpecialSale); });
});
const ViewInput dynamicInput(ViewsLookup::DynamicSpecialSalePopupViewName,
                             [](Contexts& contexts, HandleViewInputSystem& on) {
                                 on.OnClick(ViewsLookup::DynamicSpecialSalePopupView::Buy,
                                            [&] { BuySale(contexts, EconomyPopup::DynamicSpecialSale); });
                                 on.OnClick(ViewsLookup::DynamicSpecialSalePopupView::Close,
                                            [&] { ClosePopup(contexts.popup(), EconomyPopup::DynamicSpecialSale); });
                             });

}  // namespace
}  // namespace game
