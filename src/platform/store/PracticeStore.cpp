/*
 * Plays the part of a device's shop, with a server that keeps the products and payments.
 * Initialize fetches both, reports the products and then delivers the payments that are still
 * open. Purchase puts up a sheet, and a yes leads through Pay to the server, whose payments go to
 * the listener by way of Deliver. Late or missing payments lead to VisitLater, which asks the
 * server again. Initialize has to succeed first, since Purchase looks the product up in what it
 * stored.
 */
#include "platform/store/PracticeStore.h"

#include <boost/json.hpp>

#include "backend/Ask.h"
#include "contexts/Contexts.h"
#include "contexts/Social.h"
#include "economy/StoreProduct.h"
#include "economy/purchases/LocalizedPrice.h"
#include "economy/purchases/PurchaseRequest.h"
#include "engine/scene/Stage.h"
#include "engine/scene/View.h"
#include "platform/store/PracticeConfirmationRequest.h"
#include "platform/store/PracticePaymentRequest.h"
#include "platform/store/PracticePurchaseView.h"
#include "platform/store/PracticeShopRequest.h"
#include "popups/CommonPopups.h"
#include "util/Format.h"

namespace game {

namespace json = boost::json;

static StoreProduct Describe(const PracticeProduct& product) {
    return {.Id = product.Id,
            .StoreSpecificId = product.Id,
            .LocalizedPriceString = Format("{0:N2} USD", product.Price),
            .LocalizedTitle = product.Title,
            .IsoCurrencyCode = "USD",
            .LocalizedPrice = product.Price,
            .AvailableToPurchase = true};
}

/// In the form in which the shops of phones write it, each text inside the next.
static std::string WriteReceipt(const PracticePayment& payment) {
    // Three texts are nested here, so a reader has to parse three times. A late payment for
    // "coins" with the id "7" gives {"productId":"coins","orderId":"7","purchaseState":1}, which
    // goes as a quoted string into "json", and that object again as a string into "Payload".
    const json::object paid{{"productId", payment.ProductId},
                            {"orderId", payment.TransactionId},
                            {"purchaseState", payment.IsLate ? 1 : 0}};
    const json::object payload{{"json", json::serialize(paid)}, {"signature", ""}, {"purchaseType", 0}};
    return json::serialize(
        json::object{{"TransactionID", payment.TransactionId}, {"Payload", json::serialize(payload)}});
}

void PracticeStore::Initialize(const std::vector<std::string>& productIds) {
    AskAndWait(_contexts, PracticeShopRequest(), [=, this](const PracticeShop* shop) {
        if (!shop) return _listener.OnInitializeFailed(StoreInitFailureReason::AppNotKnown);
        std::vector<StoreProduct> products;
        for (const PracticeProduct& product : shop->Products) {
            // Kept even if it wasn't asked for, because an open payment may name it and Deliver
            // needs its title and price.
            _products[product.Id] = product;
            if (std::ranges::count(productIds, product.Id)) products.push_back(Describe(product));
        }
        // The listener hears of the products before the payments, so it knows them when
        // ProcessPurchase comes.
        _listener.OnInitialized(products);
        Deliver(shop->Payments);
    });
}

void PracticeStore::Purchase(const std::string& productId) {
    if (_sheet) return _listener.OnPurchaseFailed(productId, StoreFailureReason::ExistingPurchasePending);
    ShowWaiting(_contexts.popup(), false);
    _sheet = engine::LoadView("popups/PracticePurchase").GetComponent<PracticePurchaseView>();
    const PracticeProduct& product = _products.at(productId);
    _sheet->Ask(product, LocalizedPrice(_contexts.social(), static_cast<float>(product.Price)),
                [=, this](bool isPaying) {
                    // Emptied before the answer is acted on, so that a listener that buys again
                    // from within OnPurchaseFailed isn't refused for a pending purchase.
                    _sheet = {};
                    if (isPaying)
                        Pay(productId);
                    else
                        _listener.OnPurchaseFailed(productId, StoreFailureReason::UserCancelled);
                });
}

/// Without a payment in the answer there may be one all the same: the books will say.
void PracticeStore::Pay(const std::string& productId) {
    ShowPurchaseInProgress(_contexts.popup());
    AskAndWait(_contexts, PracticePaymentRequest{.ProductId = productId}, [=, this](const auto& answer) {
        if (answer) Deliver(answer->Payments);
        // Deliver has told the listener already and has planned a visit if a payment is late.
        // Otherwise the listener hears of a failure, though a later visit may still bring the
        // purchase.
        if (answer && !answer->Payments.empty()) return;
        _listener.OnPurchaseFailed(productId, answer ? answer->Reason : StoreFailureReason::Unknown);
        VisitLater();
    });
}

void PracticeStore::Deliver(const std::vector<PracticePayment>& payments) {
    for (const PracticePayment& payment : payments) {
        // For a product that the shop no longer lists, operator[] adds an empty one instead of
        // throwing. That is why the id is then set from the payment.
        StoreProduct purchased = Describe(_products[payment.ProductId]);
        purchased.Id = payment.ProductId;
        purchased.TransactionId = payment.TransactionId;
        purchased.Receipt = WriteReceipt(payment);
        _listener.ProcessPurchase(purchased);
    }
    if (std::ranges::any_of(payments, &PracticePayment::IsLate)) VisitLater();
}

/// By then the money may have come, or the shop can be reached again.
void PracticeStore::VisitLater() {
    constexpr double seconds = 20;
    _nextVisit = engine::Stage::current().After(seconds, [this] {
        // No answer plans another visit 20 seconds on. An answer ends the visits unless Deliver
        // finds a late payment in it.
        AskAndWait(_contexts, PracticeShopRequest(),
                   [this](const PracticeShop* shop) { shop ? Deliver(shop->Payments) : VisitLater(); });
    });
}

/// One that gets lost costs nothing: the shop only tells of the payment once more.
void PracticeStore::ConfirmPendingPurchase(const StoreProduct& purchased) {
    Tell(_contexts, PracticeConfirmationRequest{.TransactionId = purchased.TransactionId});
}

}  // namespace game
