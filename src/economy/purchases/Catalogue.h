#pragma once

#include <string>
#include <vector>

/// What the game asks the shop for. Who changes it sets the Purchases context's ReInitStore.
namespace game {

class PurchasesContext;

/// An empty id adds nothing. A product that is there already moves into the group.
void AddConsumableProduct(PurchasesContext& purchases, const std::string& productId, const std::string& groupName = "");
/// In place of all that the group had.
void AddConsumableProducts(PurchasesContext& purchases, const std::vector<std::string>& productIds,
                           const std::string& groupName);
bool IsInCatalogue(PurchasesContext& purchases, const std::string& productId);

}  // namespace game
