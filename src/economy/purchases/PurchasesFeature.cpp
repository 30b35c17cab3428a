/*
 * Runs the shop of the device: initializes it, passes buy commands on and reports paid receipts to
 * the server. Work arrives as components of the Purchases context, and the ReInitStore flag
 * together with the state in StoreIsInitialized holds commands back until the shop can take them.
 * A delivered product goes through Payments, where the server's answer decides between success and
 * failure. Sales of the page and waits that last too long end through the same StoreManager calls,
 * and its PublishResult runs each frame.
 */
#include <set>

#include "app/BuildSettings.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/http/IRequestManager.h"
#include "backend/reports/ReportEvent.h"
#include "backend/requests/MobilePaymentReportRequest.h"
#include "backend/requests/MobilePaymentStartRequest.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "economy/StoreProduct.h"
#include "economy/purchases/Receipt.h"
#include "economy/purchases/StoreManager.h"
#include "economy/store/StoreIdsEnum.h"
#include "engine/scene/Stage.h"
#include "gameinfo/Purchases.h"
#include "util/Logger.h"

namespace game {
namespace {

// The pause counts from the failure, not from the sending: a report that fails after 3 seconds is
// sent again at 13.
constexpr double secondsUntilNextReport = 10;

bool IsAndroid() { return BuildSettings::CurrentPlatform() == BuildPlatform::Android; }

// Null means that the shop hasn't listed the product, or that it is just starting again, since
// UpdateProductsSystem destroys the metadata first. The pointer leads into an entity and so is for
// use at once, not for keeping.
const ProductMetadataComponent* FindMetadata(PurchasesContext& purchases, const std::string& productId) {
    for (const PurchasesEntity& entity : purchases.GetGroup(PurchasesMatcher::ProductMetadata()).entities())
        if (entity.productMetadata().Id == productId) return &entity.productMetadata();
    return nullptr;
}

/// Payments on their way from the shop to the server, which hands over what was bought. The shop forgets a payment only
/// when the server has answered.
class Payments {
public:
    // Both references are kept, so the contexts and the store have to outlive this object.
    // PurchasesFeature creates the store first for that reason.
    Payments(Contexts& contexts, StoreManager& store) : _contexts(contexts), _store(store) {}

    void Verify(PurchasesEntity& entity) {
        const StoreProduct product = *entity.verifyProduct().Product;
        try {
            const Receipt receipt = ReadReceipt(product.Receipt, BuildSettings::CurrentPlatform());
            // A paid receipt leaves the method here, so the entity is destroyed below only when
            // nothing went to the server.
            if (receipt.IsPaid) return Report(product, receipt);
            Log().Info("The shop still waits for the money for {0}", product.Id);
            // It tells so each time it is asked, but the player wants to know only once.
            if (_awaited.insert(product.TransactionId).second &&
                GetPurchaseInProgress(_contexts.gameInfo(), product.Id))
                _store.OnFailPurchaseProcessing(product.Id, StoreFailureReason::ExistingPurchasePending);
        } catch (const std::exception& error) {
            Log().Error("Cannot parse receipt: {0}", error.what());
            // An unreadable receipt ends as a failure for the player, but the payment isn't
            // confirmed to the shop.
            _store.OnFailPurchaseProcessing(product.Id, StoreFailureReason::Unknown);
        }
        // The shop will tell of it again.
        entity.Destroy();
    }

private:
    void Report(const StoreProduct& product, const Receipt& receipt, bool isRepeated = false) {
        // Built anew for each attempt, so a repeated report can include metadata that has arrived
        // since the last one.
        const MobilePaymentReportRequest request = RequestOf(product, receipt);
        // Runs after Report has returned, so it holds copies of product and receipt. It holds this
        // object only as a pointer, which therefore has to be alive still.
        const auto onFailure = [=, this](std::exception_ptr) {
            Log().Error("MobilePaymentReportRequest error");
            // It is paid for: who tried again would pay twice.
            if (!isRepeated) _store.OnFailPurchaseProcessing(product.Id, StoreFailureReason::ExistingPurchasePending);
            _repeats +=
                engine::Stage::current().After(secondsUntilNextReport, [=, this] { Report(product, receipt, true); });
        };
        const auto onAnswer = [=, this](const Request<MobilePaymentReportRequest>& answered) {
            // A refused request counts as no answer: it is repeated like a failed one, and the
            // payment stays unconfirmed.
            answered.isRefused() ? onFailure({}) : End(product, request, answered.Response);
        };
        Tell("send_payment_report", request, {{"transactionId", request.TransactionId}});
        _contexts.dI().requestManager()->Send(request)(onAnswer, onFailure).Forget();
    }

    MobilePaymentReportRequest RequestOf(const StoreProduct& product, const Receipt& receipt) {
        MobilePaymentReportRequest request;
        // Stays in place when no purchase in progress matches the product; Source then keeps its
        // default as well.
        request.StoreId = StoreIdsEnum::AFTER_CRASH;
        if (const auto* purchase = GetPurchaseInProgress(_contexts.gameInfo(), product.Id)) {
            request.StoreId = purchase->StoreId;
            request.Source = purchase->Source;
        }
        request.Receipt = receipt.Text;
        request.Signature = receipt.Signature;
        request.TransactionId = receipt.TransactionId;
        request.Test = receipt.IsTest;
        // Read from the player prefs, with "no_item_id" when nothing is stored there. End deletes
        // this key, so the id has to be read before that.
        request.ItemId = _contexts.dI().playerPrefs()->GetString(PayloadItemIdKey(product.Id), "no_item_id");
        // Without metadata the report still goes out, with currency and price at their defaults.
        if (const auto* metadata = FindMetadata(_contexts.purchases(), product.Id)) {
            request.CurrencyCode = metadata->IsoCurrencyCode;
            request.Price = ToText(metadata->LocalizedPrice);
        }
        return request;
    }

    void End(const StoreProduct& product, const MobilePaymentReportRequest& request,
             const MobilePaymentReportResponseData& answer) {
        Tell("confirm_payment_report", request,
             {{"success", answer.Success}, {"is_first", answer.IsFirst}, {"transaction_id", request.TransactionId}});
        _contexts.dI().playerPrefs()->DeleteKey(PayloadItemIdKey(product.Id));
        // A success that isn't the first still gives the player a result, but no second FDT
        // entity.
        if (answer.Success && answer.IsFirst)
            _contexts.gameInfo().CreateEntity().AddFDT(std::make_shared<StoreProduct>(product));
        if (answer.Success)
            _store.OnSuccessPurchaseProcessing(product);
        else
            _store.OnFailPurchaseProcessing(product.Id, StoreFailureReason::Unknown);
        // Reached for a negative answer too, so a payment that the server turned down is confirmed
        // like an accepted one. It comes last, so that the result has been handed on before the
        // shop may forget the payment.
        _store.ConfirmPendingPurchase(product);
    }

    // Takes the attributes by value, so the three common ones can be added without touching the
    // caller's.
    void Tell(const char* what, const MobilePaymentReportRequest& request, BIAttributes attributes) {
        attributes.Add("source", request.Source);
        attributes.Add("signature", request.Signature);
        attributes.Add("item_id", request.ItemId);
        ReportEvent(_contexts.bI(), "Purchase", what, request.StoreId, std::move(attributes));
    }

    Contexts& _contexts;
    StoreManager& _store;
    // Transaction ids already met as unpaid. Verify inserts before it looks for a purchase in
    // progress, so an id is noted even when the player hears nothing of it.
    std::set<std::string> _awaited;
    // Holds the timers of the repeated reports; each failure adds one.
    engine::Subscriptions _repeats;
};

/// What the shop doesn't have can't be bought, but a shop that can't be reached is asked again for the next time.
void BuyProduct(Contexts& contexts, StoreManager& store, const BuyProductCommandComponent& command) {
    PurchasesContext& purchases = contexts.purchases();
    const StoreIsInitializedComponent& shop = purchases.storeIsInitialized();
    // The state is Fail from the start, so a command that comes before any initialization ends
    // here as Unknown and causes the first one.
    if (shop.State == StoreInitializationState::Fail) {
        // Worked out before ReInitStore is set, because shop refers to the component that a new
        // start replaces.
        const bool isKnown = shop.FailureReason == StoreInitFailureReason::PurchasingUnavailable;
        purchases.isReInitStore(true);
        return store.OnFailPurchaseProcessing(
            command.ProductId, isKnown ? StoreFailureReason::PurchasingUnavailable : StoreFailureReason::Unknown);
    }
    if (!FindMetadata(purchases, command.ProductId)) {
        Log().Warning("Cannot find product with id {0}", command.ProductId);
        return store.OnFailPurchaseProcessing(command.ProductId, StoreFailureReason::ProductUnavailable);
    }
    // The purchase goes on without looking at how this request fares.
    if (IsAndroid()) {
        MobilePaymentStartRequest start;
        start.ProductId = command.ProductId;
        Tell(contexts, start, "MobilePaymentStartRequest error");
    }
    store.BuyProductId(command.ProductId, command.ItemId);
}

/// Only what it has been asked for, and once: the player hears of it, but the coins are what the server says.
void EndPageSale(PurchasesContext& purchases, StoreManager& store, const InputEntity& answer) {
    // Removing the sale before the result is passed on makes a second answer to the same sale end
    // here.
    if (!purchases.hasPageSale()) return;
    // A copy, since the next line removes the component that holds the id.
    const std::string product = purchases.pageSale().ProductId;
    purchases.RemovePageSale();
    // Only the id is filled in: there is no receipt, and nothing is reported to the server from
    // here.
    if (answer.isJsPurchaseSuccess()) return store.OnSuccessPurchaseProcessing({.Id = product});
    store.OnFailPurchaseProcessing(
        product, answer.isJsPurchaseCancel() ? StoreFailureReason::UserCancelled : StoreFailureReason::Unknown);
}

/// What the shop hasn't been asked for by now isn't bought. A payment goes on, and its end is told later.
void EndWaiting(PurchasesContext& purchases, StoreManager& store, const std::string& productId) {
    // PurchaseProductsSystem removes the command just before it acts on it. One that is still
    // there was never passed on, so it is withdrawn and ends as Unknown; one that is gone counts
    // as a payment under way.
    const bool isPaying = !purchases.hasBuyProductCommand();
    if (!isPaying) purchases.RemoveBuyProductCommand();
    store.OnFailPurchaseProcessing(
        productId, isPaying ? StoreFailureReason::ExistingPurchasePending : StoreFailureReason::Unknown);
}

// A failed shop isn't busy. Commands still reach BuyProduct then, which reports the failure and
// asks for a new start.
bool IsBusy(PurchasesContext& purchases) {
    return purchases.storeIsInitialized().State == StoreInitializationState::Initializing;
}

}  // namespace

FeatureRules StorePopulationFeature;

/// The shop of the device: what it sells, and what it has delivered and the server has yet to confirm.
void PurchasesFeature(ecs::Feature& feature, Contexts& contexts) {
    PurchasesContext& purchases = contexts.purchases();
    auto& store = feature.Keep<StoreManager>(contexts);
    auto& payments = feature.Keep<Payments>(contexts, store);

    feature.AtStart("InitStoreSystem", [&] {
        // IsBusy and BuyProduct read this component without asking whether it exists, so it needs
        // a value before the first command.
        purchases.ReplaceStoreIsInitialized(StoreInitializationState::Fail, StoreInitFailureReason::AppNotKnown);
    });
    // While the shop is busy, what is wanted of it waits. It is asked even for nothing: there may be old payments.
    feature.On("UpdateProductsSystem", purchases,
               {PurchasesMatcher::ReInitStore(), PurchasesMatcher::StoreIsInitialized()}, [&] {
                   // Because the system also reacts to StoreIsInitialized, a wish that came during
                   // initialization is taken up when the state changes.
                   if (!purchases.isReInitStore() || IsBusy(purchases)) return;
                   // Cleared before Initialize, so that a wish set from then on isn't lost but
                   // leads to another round.
                   purchases.isReInitStore(false);
                   purchases.ReplaceStoreIsInitialized(StoreInitializationState::Initializing,
                                                       StoreInitFailureReason::AppNotKnown);
                   for (PurchasesEntity& entity : purchases.GetGroup(PurchasesMatcher::ProductMetadata()).entities())
                       entity.Destroy();
                   store.Initialize();
               });
    feature.On("PurchaseProductsSystem", purchases,
               {PurchasesMatcher::BuyProductCommand(), PurchasesMatcher::StoreIsInitialized()}, [&] {
                   // The state alone isn't enough: Begin sets ReInitStore together with the
                   // command, and until UpdateProductsSystem has run the state is still that of
                   // the previous round.
                   if (!purchases.hasBuyProductCommand() || purchases.isReInitStore() || IsBusy(purchases)) return;
                   // Copied, because the command is removed before it is carried out. Its absence
                   // tells EndWaiting that the shop's turn has come.
                   const BuyProductCommandComponent command = purchases.buyProductCommand();
                   purchases.RemoveBuyProductCommand();
                   BuyProduct(contexts, store, command);
               });
    auto& patience = feature.Keep<engine::Subscription>();
    feature.On("EndLongWaitingSystem", contexts.popup(), {PopupMatcher::PurchaseProductId()}, [&](PopupEntity& popup) {
        patience = engine::Stage::current().After(
            SecondsToWait, [&, waiting = ecs::WeakEntity(popup), product = popup.purchaseProductId().Value] {
                // The popup is held weakly and the product id as a copy, so the timer can fire
                // after the popup has gone and then does nothing. A sale of the page isn't cut
                // short by this limit.
                if (waiting.get() && !purchases.hasPageSale()) EndWaiting(purchases, store, product);
            });
    });
    feature.On("VerifyProductsSystem", purchases, {PurchasesMatcher::VerifyProduct()},
               [&](PurchasesEntity& entity) { payments.Verify(entity); });
    feature.On("ReInitStoreAfterPauseSystem", contexts.input(), {InputMatcher::ApplicationPause()},
               [&](const InputEntity& pause) {
                   // Acts when the pause ends, not when it begins, and only if the flag was set;
                   // clearing it keeps later pauses from starting the shop again.
                   if (pause.applicationPause().Value || !purchases.isNeedReInitStoreAfterPause()) return;
                   purchases.isNeedReInitStoreAfterPause(false);
                   purchases.isReInitStore(true);
               });
    feature.On("ListenStorePurchasesSystem", contexts.input(),
               {InputMatcher::JsPurchaseSuccess(), InputMatcher::JsPurchaseFail(), InputMatcher::JsPurchaseCancel()},
               [&](const InputEntity& answer) { EndPageSale(purchases, store, answer); });
    feature.Add(StorePopulationFeature, contexts);
    feature.EachFrame("PublishPurchasedProductSystem", [&] { store.PublishResult(); });
}

}  // namespace game
