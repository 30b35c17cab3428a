/*
 * Runs the sale of the week from its arrival to its end. An incoming record is begun at once if it
 * is timed, or else put aside as the one waiting event-driven sale. Beginning stores the sale in
 * game info, asks for its picture through a loader component and starts the timer. The systems
 * here then load the picture, try again on an asset refresh, and drop it when the sale goes. The
 * timer or a successful purchase ends the sale, which closes its popups too.
 */
#include "app/Features.h"
#include "app/Timers.h"
#include "backend/records/UpdSpecialsale.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "contexts/Timers.h"
#include "economy/purchases/PurchaseRequest.h"
#include "economy/sales/SpecialSales.h"
#include "engine/rx/Observable.h"
#include "gameinfo/Purchases.h"
#include "popups/EconomyPopup.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "resources/IResourceLoader.h"
#include "util/DateTime.h"
#include "util/Logger.h"

namespace game {

// Adds up the coin items and leaves other kinds out. Items of 400,000 and 100,000 coins at a price
// of 5 give a ratio of 100,000.
static float GetCoinsToDollarsRatio(const UpdSpecialsale& sale) {
    std::int64_t coins = 0;
    for (const specialsale::Item& item : sale.Items)
        if (item.Type == SpecialSaleItemType::coins) coins += item.Amount;
    return static_cast<float>(coins) / sale.Price;
}

/// One waits at a time: the better one. Those with several offers can't be compared.
static void Queue(GameInfoContext& gameInfo, const std::shared_ptr<UpdSpecialsale>& sale) {
    // A waiting sale stays only if it has no subtype and strictly more coins for the money:
    // 100,000 against 90,000 stays, while a tie goes to the newcomer. One with a subtype gives way
    // whatever its ratio.
    if (gameInfo.hasPendingEventDrivenSpecialSale()) {
        const UpdSpecialsale& waiting = *gameInfo.pendingEventDrivenSpecialSale().Data;
        if (waiting.Subtype == SpecialSaleSubtype::None &&
            GetCoinsToDollarsRatio(waiting) > GetCoinsToDollarsRatio(*sale))
            return;
    }
    gameInfo.ReplacePendingEventDrivenSpecialSale(sale);
}

/// The timer of an earlier sale would end this one.
static void Begin(Contexts& contexts, const UpdSpecialsale& data) {
    // Converted once, so that the stored sale and the timer share the same end.
    const SpecialSaleComponent sale = ToSpecialSale(data);
    contexts.gameInfo().Put(sale);
    contexts.gameInfo().ReplaceCoinIconsMapping(data.CoinsRangeSettings);
    // No more than a request; SpecialSaleResourcesLoadSystem picks it up and also deals with an
    // empty URL.
    contexts.gameResources().ReplaceSpecialSaleLoader(sale.Background);
    CancelTimer(contexts.timers(), TimerName::SpecialSale);
    StartTimer(contexts.timers(), TimerName::SpecialSale, TimestampToDateTime(sale.ExpiresOn) - UtcNow());
}

// Does nothing without a sale, so the timer and a purchase may both call it.
static void End(Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    if (!gameInfo.hasSpecialSale()) return;
    const std::string id = gameInfo.specialSale().Id;
    // Popups of event-driven sales carry the same component, so the id decides which to close.
    for (PopupEntity& popup : contexts.popup().GetGroup(PopupMatcher::SpecialSale()).entities())
        if (popup.specialSale().Id == id && popup.hasPopupRequest())
            ClosePopup(contexts.popup(), popup.popupRequest().Alias);
    gameInfo.RemoveSpecialSale();
}

static void SaleOfTheWeekFeature(ecs::Feature& sales, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    GameResourcesContext& resources = contexts.gameResources();

    OnTimer(sales, "AutoRemoveSpecialSaleSystem", contexts, TimerName::SpecialSale, [&] { End(contexts); });
    auto& loading = sales.Keep<engine::Subscription>();
    sales.On("SpecialSaleResourcesLoadSystem", resources, {GameResourcesMatcher::SpecialSaleLoader()}, [&] {
        // Copied before the component that holds it is removed.
        const std::string url = resources.specialSaleLoader().BackgroundUrl;
        resources.RemoveSpecialSaleLoader();
        if (url.empty()) return;
        contexts.gameFlow().isSpecialSaleResourcesLoadingInProgress(true);
        // Serves success and failure alike: a null sprite lowers the flag but stores no picture,
        // which leaves the sale open to another try at the next refresh.
        const auto end = [&](const engine::SpritePtr& background) {
            contexts.gameFlow().isSpecialSaleResourcesLoadingInProgress(false);
            if (background) resources.ReplaceSpecialSalePopupResources(background);
        };
        loading = contexts.dI().spriteLoader()->LoadFromUrl(url, {})(end, [=](std::exception_ptr) { end({}); });
    });
    // If another sale has taken its place by now, the picture stays.
    sales.On("SpecialSaleResourcesCleanupSystem", gameInfo, {ecs::Removed(GameInfoMatcher::SpecialSale())}, [&] {
        if (!gameInfo.hasSpecialSale() && resources.hasSpecialSalePopupResources())
            resources.RemoveSpecialSalePopupResources();
    });
    // The flag keeps a refresh from starting a second load while one is under way.
    sales.On("RefreshSpecialSaleResourcesSystem", resources, {GameResourcesMatcher::RefreshAssets()}, [&] {
        if (gameInfo.hasSpecialSale() && !resources.hasSpecialSalePopupResources() &&
            !contexts.gameFlow().isSpecialSaleResourcesLoadingInProgress())
            resources.ReplaceSpecialSaleLoader(gameInfo.specialSale().Background);
    });
    // The record is taken out before the entity that holds it is destroyed. A type that is neither
    // None nor Timed ends up in the queue.
    sales.On("HandlePendingSpecialSaleSystem", gameInfo, {GameInfoMatcher::PendingSpecialSale()},
             [&](GameInfoEntity& entity) {
                 const auto sale = entity.pendingSpecialSale().Data;
                 entity.Destroy();
                 if (sale->Type == SpecialSaleType::None || sale->Event == SpecialSaleActivationEvent::None)
                     Log().Warning("wrong special sale type or event!");
                 else if (sale->Type == SpecialSaleType::Timed)
                     Begin(contexts, *sale);
                 else
                     Queue(gameInfo, sale);
             });
    // What was bought has opened the next offer.
    OnPopupClosed(sales, "UpdateSpecialSalePopupOnCollectCloseSystem", contexts, {LobbyPopup::CollectRewardPopup}, [&] {
        PopupEntity* popup = GetPopupShowingEntity(contexts.popup(), EconomyPopup::ExtendedSpecialSale);
        if (popup && gameInfo.hasSpecialSale() && gameInfo.specialSale().Subtype == SpecialSaleSubtype::Rolling)
            popup->isPopupUpdated(true);
    });
    // It can be bought once; of several offers the server says what is left.
    sales.On("RemoveBoughtSpecialSaleSystem", contexts.purchases(), {PurchasesMatcher::PurchasedProduct()},
             [&](const PurchasesEntity& entity) {
                 // The product id comes from the same request that buying uses, so the two can be
                 // compared. A failed purchase leaves the sale as it is.
                 const PurchasedProductComponent& product = entity.purchasedProduct();
                 if (product.IsSuccessful && gameInfo.hasSpecialSale() &&
                     !IsExtendedSpecialSale(gameInfo.specialSale()) &&
                     SpecialSalePurchaseRequest(contexts, gameInfo.specialSale()).ProductId == product.Id)
                     End(contexts);
             });
}

FeatureRules EventDrivenSpecialSaleFlowFeature;

/// Special sales: more for the same price, for a short time.
void SpecialSaleFeature(ecs::Feature& features, Contexts& contexts) {
    AddFeatures(features, contexts, {SaleOfTheWeekFeature, EventDrivenSpecialSaleFlowFeature});
}

}  // namespace game
