#pragma once

#include <map>

#include "engine/rx/Subscription.h"
#include "engine/scene/Ref.h"
#include "platform/store/IStore.h"
#include "platform/store/PracticeProduct.h"

namespace game {

class Contexts;
class PracticePurchaseView;
struct PracticePayment;

/// Stands where a device has its shop. It asks the player as a shop does, but takes no money; the practice server keeps
/// its books.
class PracticeStore final : public IStore {
public:
    PracticeStore(Contexts& contexts, IStoreListener& listener) : _contexts(contexts), _listener(listener) {}

    void Initialize(const std::vector<std::string>& productIds) override;
    void Purchase(const std::string& productId) override;
    void ConfirmPendingPurchase(const StoreProduct& purchased) override;

private:
    void Pay(const std::string& productId);
    void Deliver(const std::vector<PracticePayment>& payments);
    void VisitLater();

    Contexts& _contexts;
    IStoreListener& _listener;
    std::map<std::string, PracticeProduct> _products;
    engine::Ref<PracticePurchaseView> _sheet;
    /// While money may be on its way.
    engine::Subscription _nextVisit;
};

}  // namespace game
