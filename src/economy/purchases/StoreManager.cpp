/*
 * Passes purchases on to the store and turns its answers into entities and queued results.
 * Initialize hands over the ids of the product entities, and OnInitialized stores the metadata
 * that comes back. A payment the store reports goes through ProcessPurchase, which puts it up for
 * verification. Outcomes gather in _results, whether the store itself reports a failure or the two
 * processing methods are called from outside, and PublishResult hands them over one by one, oldest
 * first.
 */
#include "economy/purchases/StoreManager.h"

#include "app/EngineServices.h"
#include "backend/reports/ReportEvent.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Purchases.h"
#include "economy/StoreProduct.h"
#include "platform/store/PracticeStore.h"
#include "util/Logger.h"

namespace game {

static const Logger logger(typeid(StoreManager));

StoreManager::StoreManager(Contexts& contexts)
    : _contexts(contexts), _store(std::make_unique<PracticeStore>(contexts, *this)) {}

// Defined here, where PurchasedProductComponent is complete: the header only declares it, and
// destroying the deque needs its full type.
StoreManager::~StoreManager() = default;

void StoreManager::Initialize() {
    std::vector<std::string> ids;
    for (const PurchasesEntity& entity : _contexts.purchases().GetGroup(PurchasesMatcher::Product()).entities())
        ids.push_back(entity.product().Id);
    _store->Initialize(ids);
}

void StoreManager::BuyProductId(const std::string& productId, const std::string& payloadItemId) {
    // Saved before the shop is asked, so that the item's id is still on the device if the game
    // ends in the middle of the payment.
    IPlayerPrefsService& preferences = *_contexts.dI().playerPrefs();
    preferences.SetString(PayloadItemIdKey(productId), payloadItemId);
    preferences.Save();
    _store->Purchase(productId);
}

void StoreManager::ConfirmPendingPurchase(const StoreProduct& purchased) { _store->ConfirmPendingPurchase(purchased); }

static void SendBiEvent(BIContext& bI, bool success, const std::string& productId) {
    ReportEvent(bI, "Purchase", "external_response", success ? "success" : "failed", {{"product_id", productId}});
}

void StoreManager::OnSuccessPurchaseProcessing(const StoreProduct& purchased) {
    _results.push_back({purchased.Id, purchased.Receipt, purchased.TransactionId, true, StoreFailureReason::Unknown});
    // At once, as the answer that has told of it may say the same.
    _contexts.gameInfo().isCoinsUpdate(true);
}

void StoreManager::OnFailPurchaseProcessing(const std::string& productId, StoreFailureReason reason) {
    SendBiEvent(_contexts.bI(), false, productId);
    _results.push_back({productId, "", "", false, reason});
}

void StoreManager::PublishResult() {
    if (_results.empty()) return;
    _contexts.purchases().Put(_results.front());
    _results.pop_front();
}

void StoreManager::OnInitialized(const std::vector<StoreProduct>& products) {
    PurchasesContext& purchases = _contexts.purchases();
    for (const StoreProduct& product : products)
        purchases.CreateEntity().Put(
            ProductMetadataComponent{.Id = product.Id,
                                     .IsoCurrencyCode = product.IsoCurrencyCode,
                                     .LocalizedDescription = product.LocalizedDescription,
                                     .LocalizedPrice = static_cast<float>(product.LocalizedPrice),
                                     .LocalizedPriceString = product.LocalizedPriceString,
                                     .LocalizedTitle = product.LocalizedTitle});
    // The reason says nothing beside Successful; the call takes one in either case.
    purchases.ReplaceStoreIsInitialized(StoreInitializationState::Successful, StoreInitFailureReason::AppNotKnown);
}

void StoreManager::OnInitializeFailed(StoreInitFailureReason reason) {
    _contexts.purchases().ReplaceStoreIsInitialized(StoreInitializationState::Fail, reason);
}

void StoreManager::ProcessPurchase(const StoreProduct& purchased) {
    PurchasesContext& purchases = _contexts.purchases();
    // The store may report one payment more than once. While a product with the same transaction
    // id is still held for verification, the second report adds no entity and sends no event. An
    // empty id identifies nothing, so two payments without one are both taken.
    for (const PurchasesEntity& entity : purchases.GetGroup(PurchasesMatcher::VerifyProduct()).entities())
        if (!purchased.TransactionId.empty() &&
            entity.verifyProduct().Product->TransactionId == purchased.TransactionId)
            return logger.Debug("Product with transaction id {0}: already exist!", purchased.TransactionId);
    SendBiEvent(_contexts.bI(), true, purchased.Id);
    purchases.CreateEntity().AddVerifyProduct(std::make_shared<StoreProduct>(purchased));
}

void StoreManager::OnPurchaseFailed(const std::string& productId, StoreFailureReason reason) {
    // A player who changes their mind is no error for the log, but still yields a failed result,
    // so that whoever waits for the purchase gets an answer.
    if (reason != StoreFailureReason::UserCancelled)
        logger.Error("Purchaser.OnPurchaseFailed(): FAIL. {0}: {1}", productId, reason);
    OnFailPurchaseProcessing(productId, reason);
}

std::string PayloadItemIdKey(const std::string& productId) { return "PayloadItemId" + productId; }

}  // namespace game
