#pragma once

#include <string>
#include <vector>

#include "economy/SpecialSaleItem.h"

/// Buying for money, as whoever sells something sees it:
///
///     Buy(contexts, VaultOpenRequest(contexts, vault));
///
/// The shop takes the money, the server hands over what was bought, and a popup says how it ended. Who wants to know
/// more waits for the Purchases context's PurchasedProduct.
namespace game {

class Contexts;
class PopupContext;
struct MiniGamesPopupConfig;
struct QuestsPopupConfig;
struct SpecialSaleComponent;
struct SpinWheelConfig;
struct StoreItemComponent;
struct VaultInfoComponent;

struct PurchaseRequest {
    /// As the server calls it; may be empty.
    std::string ItemId;
    /// As the shop calls it.
    std::string ProductId;
    /// Where it is sold, as the server calls it.
    std::string StoreId;
    float PriceUsd = 0;
    std::string Source;
    /// What it is and where it is sold, for the page around the game; there a sale names what is in it.
    std::string Product{}, Shop = Source;
    std::vector<SpecialSaleItem> Items{};
};

/// Coins of the store with this id, which was opened from the source.
PurchaseRequest CoinStorePurchaseRequest(const Contexts& contexts, const StoreItemComponent& item, std::string source,
                                         std::string storeId);
/// All of a sale, or one of its offers.
PurchaseRequest SpecialSalePurchaseRequest(const Contexts& contexts, const SpecialSaleComponent& sale);
PurchaseRequest SpecialSalePurchaseRequest(const Contexts& contexts, const SpecialSaleItem& offer);
/// Another spin of the wheel.
PurchaseRequest PurchaseSpinWheel(const Contexts& contexts, const SpinWheelConfig& wheel);
PurchaseRequest VaultOpenRequest(const Contexts& contexts, const VaultInfoComponent& vault);
PurchaseRequest QuestsUnlockRequest(const Contexts& contexts, const QuestsPopupConfig& quests);
PurchaseRequest PurchaseMinigamesUnlock(const Contexts& contexts, const MiniGamesPopupConfig& miniGames);

/// A silent purchase only tells of its failure: whoever started it shows the rest.
void Buy(Contexts& contexts, PurchaseRequest request, bool isSilent = false);

/// From the tap until its end is known.
bool IsPurchasing(const Contexts& contexts);
/// Whoever saw nothing meanwhile would buy once more.
void ShowPurchaseInProgress(PopupContext& popups, const std::string& productId);

}  // namespace game
