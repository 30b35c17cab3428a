#pragma once

#include <deque>
#include <memory>

#include "platform/store/IStore.h"

namespace game {

class Contexts;
struct PurchasedProductComponent;

/// Between the rules of purchases and the shop of the device: what the shop says becomes entities.
class StoreManager final : public IStoreListener {
public:
    explicit StoreManager(Contexts& contexts);
    ~StoreManager() override;

    /// Asks for all products of the catalogue.
    void Initialize();
    void BuyProductId(const std::string& productId, const std::string& payloadItemId);
    void ConfirmPendingPurchase(const StoreProduct& purchased);

    void OnSuccessPurchaseProcessing(const StoreProduct& purchased);
    void OnFailPurchaseProcessing(const std::string& productId, StoreFailureReason reason);
    /// One result a frame, so that whoever waits for one sees it.
    void PublishResult();

    void OnInitialized(const std::vector<StoreProduct>& products) override;
    void OnInitializeFailed(StoreInitFailureReason reason) override;
    void ProcessPurchase(const StoreProduct& purchased) override;
    void OnPurchaseFailed(const std::string& productId, StoreFailureReason reason) override;

private:
    Contexts& _contexts;
    std::unique_ptr<IStore> _store;
    std::deque<PurchasedProductComponent> _results;
};

/// What was bought with the last purchase of a product, as the server calls it; kept until the server has answered.
std::string PayloadItemIdKey(const std::string& productId);

}  // namespace game
