/*
 * Answers questions about what is on offer and being bought from the entities of the game info
 * context, and keeps no state of its own.
 */
#include "gameinfo/Purchases.h"

#include "backend/records/Prize.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/EconomyPopup.h"

namespace game {

// The pointer leads into the entity's own component, so read it at once rather than keep it.
const PurchaseInProgressComponent* GetPurchaseInProgress(GameInfoContext& gameInfo, std::string_view productId) {
    for (const GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::PurchaseInProgress()).entities())
        if (entity.purchaseInProgress().ProductId == productId) return &entity.purchaseInProgress();
    return nullptr;
}

std::vector<StoreItemComponent> GetSortedStoreItems(GameInfoContext& gameInfo, const PopupEntity& popup) {
    std::vector<StoreItemComponent> items;
    // The search goes by entity: an id in the popup's list without an entity is left out, and one
    // listed twice still gives one item.
    for (const GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::StoreItem()).entities())
        if (std::ranges::count(popup.store().Items, entity.storeItem().Id)) items.push_back(entity.storeItem());
    std::ranges::stable_sort(items, {}, &StoreItemComponent::SortingOrder);
    return items;
}

PopupAlias GetSpecialSalePopupAlias(GameInfoContext& gameInfo) {
    // An event-driven sale rules out the extended popup, even if the sale's subtype is Decoy or
    // Rolling; the feature switch then decides between the other two.
    if (!gameInfo.hasEventDrivenSpecialSale() && gameInfo.hasSpecialSale() &&
        IsExtendedSpecialSale(gameInfo.specialSale()))
        return EconomyPopup::ExtendedSpecialSale;
    return IsDynamicSpecialSaleFeatureOn(gameInfo) ? EconomyPopup::DynamicSpecialSale : EconomyPopup::SpecialSale;
}

bool IsExtendedSpecialSale(const SpecialSaleComponent& sale) {
    return sale.Subtype == SpecialSaleSubtype::Decoy || sale.Subtype == SpecialSaleSubtype::Rolling;
}

std::vector<SpinWheelPrize> ConvertPrizes(const std::vector<Prize>& prizes) {
    std::vector<SpinWheelPrize> converted;
    for (const Prize& prize : prizes) converted.push_back({prize.Id, prize.Amount, prize.Type, prize.Url});
    return converted;
}

}  // namespace game
