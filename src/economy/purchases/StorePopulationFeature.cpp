/*
 * Collects the ids of products on offer, so that the store can be asked for them. Each system
 * reacts to one source, such as the config, a sale, the wheel, the coin packages or the vault, and
 * gets the id by building the same kind of request that a purchase would use. The ids go into the
 * catalogue of the purchases context, and isReInitStore is then raised to have the store set up
 * again with them.
 */
#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/UserInfo.h"
#include "contexts/GameFlow.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "economy/purchases/Catalogue.h"
#include "economy/purchases/PurchaseRequest.h"
#include "economy/sales/SpecialSales.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/Purchases.h"
#include "util/Logger.h"

namespace game {

static void Add(Contexts& contexts, const std::vector<std::string>& productIds) {
    for (const std::string& id : productIds) {
        if (id.empty()) Log().Warning("Item id is null or empty");
        AddConsumableProduct(contexts.purchases(), id);
    }
    // Raised once after the whole list, so that the catalogue is complete by the time anyone
    // reacts to the flag.
    contexts.purchases().isReInitStore(true);
}

static void AddSale(Contexts& contexts, const SpecialSaleComponent& sale) {
    // A plain sale is bought as a whole and has one product. An extended one sells its offers
    // separately: with three items, three ids are added below.
    if (!IsExtendedSpecialSale(sale)) return Add(contexts, {SpecialSalePurchaseRequest(contexts, sale).ProductId});
    std::vector<std::string> ids;
    for (const SpecialSaleItem& offer : sale.Items)
        ids.push_back(SpecialSalePurchaseRequest(contexts, offer).ProductId);
    Add(contexts, ids);
}

/// The shop sells only what it has been asked for: all that the server offers.
void StorePopulationFeature(ecs::Feature& population, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();

    OnConfig(population, "PopulateStorePendingPurchasesOnConfigSystem", contexts, [&](const ConfigSignature& config) {
        // A config may come without user info, and then there are no pending purchases to add.
        if (config.UserInfo) Add(contexts, config.UserInfo->PendingPurchases);
    });
    population.On("PopulateStoreWithOpenSpecialSaleProductSystem", contexts.gameFlow(),
                  {GameFlowMatcher::OpenSpecialSaleAction()}, [&](const GameFlowEntity& action) {
                      AddSale(contexts, ToSpecialSale(*action.openSpecialSaleAction().Config));
                  });
    population.On("PopulateStoreWithSpecialSaleProductSystem", gameInfo, {GameInfoMatcher::SpecialSale()},
                  [&](const GameInfoEntity& entity) { AddSale(contexts, entity.specialSale()); });
    population.On("PopulateStoreWithSpinWheelProductSystem", contexts.popup(), {PopupMatcher::SpinWheelConfig()},
                  [&](const PopupEntity& wheel) {
                      Add(contexts, {PurchaseSpinWheel(contexts, wheel.spinWheelConfig()).ProductId});
                  });
    // All packages of one answer come in the same frame.
    population.On("PopulateStoreWithStoreProductsSystem", gameInfo, {GameInfoMatcher::StoreItem()}, [&] {
        // The handler takes no entity and reads the whole group instead, so the list passed on
        // under "store" holds all the packages present, not just one that has changed.
        std::vector<std::string> ids;
        for (const GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::StoreItem()).entities())
            ids.push_back(CoinStorePurchaseRequest(contexts, entity.storeItem(), "", "").ProductId);
        AddConsumableProducts(contexts.purchases(), ids, "store");
        contexts.purchases().isReInitStore(true);
    });
    population.On("PopulateStoreWithVaultProductSystem", contexts.playerData(), {PlayerDataMatcher::VaultInfo()},
                  [&](const PlayerDataEntity& entity) {
                      // Whatever comes into the vault, it is the same product.
                      const std::string id = VaultOpenRequest(contexts, entity.vaultInfo()).ProductId;
                      // Vault info may change often while the id stays the same. Without this
                      // check each change would raise isReInitStore and set up the store again for
                      // a product it already has.
                      if (!IsInCatalogue(contexts.purchases(), id)) Add(contexts, {id});
                  });
}

}  // namespace game
