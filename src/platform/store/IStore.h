#pragma once

#include <string>
#include <vector>

#include "economy/StoreFailureReason.h"
#include "economy/StoreInitFailureReason.h"

/// What the game needs of the shop of a device, which takes the player's money.
namespace game {

struct StoreProduct;

class IStoreListener {
public:
    virtual ~IStoreListener() = default;

    /// With what the shop has of the products that it was asked for.
    virtual void OnInitialized(const std::vector<StoreProduct>& products) = 0;
    virtual void OnInitializeFailed(StoreInitFailureReason reason) = 0;
    /// Something has been paid for. The shop tells of it again, also after a restart, until it is confirmed.
    virtual void ProcessPurchase(const StoreProduct& purchased) = 0;
    virtual void OnPurchaseFailed(const std::string& productId, StoreFailureReason reason) = 0;
};

class IStore {
public:
    virtual ~IStore() = default;

    virtual void Initialize(const std::vector<std::string>& productIds) = 0;
    /// Only what it has said that it has.
    virtual void Purchase(const std::string& productId) = 0;
    virtual void ConfirmPendingPurchase(const StoreProduct& purchased) = 0;
};

}  // namespace game
