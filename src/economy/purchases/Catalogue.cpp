/*
 * Keeps the products that the shop is asked for as entities of the Purchases context, looked up by
 * product id. Adding goes through that lookup first, so an id that is already there is changed,
 * not doubled. Replacing a group clears it and then adds one id after another in the same way.
 */
#include "economy/purchases/Catalogue.h"

#include "contexts/Purchases.h"

namespace game {

static PurchasesEntity* Find(PurchasesContext& purchases, const std::string& productId) {
    for (PurchasesEntity& entity : purchases.GetGroup(PurchasesMatcher::Product()).entities())
        if (entity.product().Id == productId) return &entity;
    return nullptr;
}

void AddConsumableProduct(PurchasesContext& purchases, const std::string& productId, const std::string& groupName) {
    if (productId.empty()) return;
    PurchasesEntity* entity = Find(purchases, productId);
    (entity ? *entity : purchases.CreateEntity()).ReplaceProduct(productId, StoreProductType::Consumable, groupName);
}

void AddConsumableProducts(PurchasesContext& purchases, const std::vector<std::string>& productIds,
                           const std::string& groupName) {
    for (PurchasesEntity& entity : purchases.GetGroup(PurchasesMatcher::Product()).entities())
        if (entity.product().Group == groupName) entity.Destroy();
    // With an empty list nothing is added, so the group stays empty.
    for (const std::string& id : productIds) AddConsumableProduct(purchases, id, groupName);
}

bool IsInCatalogue(PurchasesContext& purchases, const std::string& productId) {
    return Find(purchases, productId) != nullptr;
}

}  // namespace game
