/*
 * Builds purchase requests from the offers of the game and hands them to the purchase systems. The
 * builders share one choice: with unique ids switched on, item and product id come from the fields
 * meant for that, otherwise the product id comes from other fields, for some offers depending on
 * the platform. Buy wraps the finished request in an entity of the GameInfo context, where its
 * SendPurchaseRequest component sets the rest going.
 */
#include "economy/purchases/PurchaseRequest.h"

#include "app/BuildSettings.h"
#include "backend/records/MiniGamesPopupConfig.h"
#include "backend/records/QuestsPopupConfig.h"
#include "backend/records/RecordValues.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "economy/purchases/PurchaseSource.h"
#include "economy/store/StoreIdsEnum.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "util/Format.h"

namespace game {

// SetupPurchasesFeatureSystem sets this from the configuration, so requests built before and after
// a change can carry different ids.
static bool HasUniqueIds(const Contexts& contexts) { return contexts.purchases().isUniqueIdEnabled(); }

/// The page that the game stands in has names of its own for what it sells.
static bool IsInPage() { return BuildSettings::CurrentPlatform() == BuildPlatform::WebGL; }
// In the page, offer "12" is sold as "ss_package12"; elsewhere its id is used as it is.
static std::string SaleProductId(const std::string& offerId) { return IsInPage() ? "ss_package" + offerId : offerId; }

PurchaseRequest CoinStorePurchaseRequest(const Contexts& contexts, const StoreItemComponent& item, std::string source,
                                         std::string storeId) {
    const bool isUnique = HasUniqueIds(contexts);
    // The product id has three cases: ItemProductId with unique ids, "item_7" for item 7 in the
    // page, and MobileStoreId on other platforms.
    return {.ItemId = isUnique ? item.ItemGuid : "",
            .ProductId = isUnique     ? item.ItemProductId
                         : IsInPage() ? Format("item_{0}", item.Id)
                                      : item.MobileStoreId,
            .StoreId = std::move(storeId),
            .PriceUsd = item.Price,
            .Source = std::move(source),
            .Product = item.Category,
            .Shop = "Coins Store"};
}

// Takes along all items of the sale, because SellsOnPage lists them in its order. The command for
// the shop uses only the ids and the source.
PurchaseRequest SpecialSalePurchaseRequest(const Contexts& contexts, const SpecialSaleComponent& sale) {
    const bool isUnique = HasUniqueIds(contexts);
    return {.ItemId = isUnique ? sale.ItemGuid : "",
            .ProductId = isUnique ? sale.ItemProductId : SaleProductId(sale.Id),
            .StoreId = sale.Id,
            .PriceUsd = sale.Price,
            .Source = PurchaseSource::SpecialSale,
            .Shop = "Sale Store",
            .Items = sale.Items};
}

// Sells one offer under its own ids and price, so the list for the page holds just that offer.
PurchaseRequest SpecialSalePurchaseRequest(const Contexts& contexts, const SpecialSaleItem& offer) {
    const bool isUnique = HasUniqueIds(contexts);
    return {.ItemId = isUnique ? offer.ItemGUID : "",
            .ProductId = isUnique ? offer.ProductId : SaleProductId(offer.Id),
            .StoreId = offer.Id,
            .PriceUsd = offer.Price,
            .Source = PurchaseSource::SpecialSale,
            .Shop = "Sale Store",
            .Items = {offer}};
}

PurchaseRequest PurchaseSpinWheel(const Contexts& contexts, const SpinWheelConfig& wheel) {
    const bool isUnique = HasUniqueIds(contexts);
    // Shop isn't given here and takes its default, the Source, so the page is told "Spin Wheel".
    // The vault and the unlocks do the same.
    return {.ItemId = isUnique ? wheel.ExtraItemGuid : "",
            .ProductId = isUnique ? wheel.ExtraItemProductId : wheel.ExtraProductId,
            .StoreId = StoreIdsEnum::SpinWheel,
            .PriceUsd = wheel.ExtraSpinAgainPrice,
            .Source = PurchaseSource::SpinWheel,
            .Product = "spinwheelspin"};
}

PurchaseRequest VaultOpenRequest(const Contexts& contexts, const VaultInfoComponent& vault) {
    // A deleted vault without a GUID is bought by its ItemId even when unique ids are on. Being
    // deleted isn't enough for that: with a GUID it keeps its unique ids.
    const bool isUnique = HasUniqueIds(contexts) && !(vault.Deleted && vault.ItemGuid.empty());
    return {.ItemId = isUnique ? vault.ItemGuid : vault.ItemId,
            .ProductId = isUnique ? vault.ItemProductId : vault.ItemId,
            .StoreId = StoreIdsEnum::VaultOpen,
            .PriceUsd = vault.Price,
            .Source = PurchaseSource::Vault,
            .Product = "vault"};
}

// Works for offers that have ItemGuid and Price and for which there is an ItemId function; that
// function picks the product id from the unique id switch and the platform.
template <class TOffer>
static PurchaseRequest UnlockRequest(const Contexts& contexts, const TOffer& offer, const char* storeId,
                                     const char* source, const char* product) {
    const bool isUnique = HasUniqueIds(contexts);
    return {.ItemId = isUnique ? offer.ItemGuid : "",
            .ProductId = ItemId(offer, isUnique, BuildSettings::CurrentPlatform()),
            .StoreId = storeId,
            .PriceUsd = static_cast<float>(offer.Price),
            .Source = source,
            .Product = product};
}

PurchaseRequest QuestsUnlockRequest(const Contexts& contexts, const QuestsPopupConfig& quests) {
    return UnlockRequest(contexts, quests, StoreIdsEnum::QuestsUnlock, PurchaseSource::Quests, "questsFeature");
}

PurchaseRequest PurchaseMinigamesUnlock(const Contexts& contexts, const MiniGamesPopupConfig& miniGames) {
    return UnlockRequest(contexts, miniGames, StoreIdsEnum::MiniGamesUnlock, PurchaseSource::MiniGames, "minigame");
}

void Buy(Contexts& contexts, PurchaseRequest request, bool isSilent) {
    GameInfoEntity& purchase = contexts.gameInfo().CreateEntity();
    // The flag goes on before SendPurchaseRequest, because the purchase systems react to that
    // component and read the flag from the same entity.
    purchase.isPurchaseSilent(isSilent);
    purchase.AddSendPurchaseRequest(std::make_shared<PurchaseRequest>(std::move(request)));
}

bool IsPurchasing(const Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    // A request entity is gone at the end of the frame in which it was sent, so counting them
    // alone would miss a purchase that takes longer.
    return gameInfo.isPurchaseCallInProgress() || gameInfo.GetGroup(GameInfoMatcher::SendPurchaseRequest()).count() > 0;
}

void ShowPurchaseInProgress(PopupContext& popups, const std::string& productId) {
    ShowWaiting(popups, true, {}, "Your purchase is in progress");
    // Looked up after ShowWaiting, so that the popup is there to take the id. IsPlayerWaiting
    // tells a wait for a payment from other waits by it.
    if (PopupEntity* waiting = GetPopupEntity(popups, GamePopup::Waiting)) waiting->ReplacePurchaseProductId(productId);
}

}  // namespace game
