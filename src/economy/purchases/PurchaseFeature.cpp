/*
 * Leads a purchase from its request entity to the page or the shop, and turns the result into a
 * popup. The request is first remembered as a purchase in progress, because the result carries
 * only the product id and needs its source and silent flag from there. Begin then offers the order
 * to the page and otherwise leaves a buy command in the Purchases context. The end comes back as
 * PurchasedProduct; a late one waits as a popup entity without a request until the lobby is quiet.
 */
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/records/Json.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "economy/purchases/Catalogue.h"
#include "economy/purchases/PurchaseRequest.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/Purchases.h"
#include "platform/page/PageOrder.h"
#include "popups/AfterPopups.h"
#include "popups/EconomyPopup.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"

namespace game {

static constexpr char TopPanel[] = "JS Top Panel";

// Buying the same product again overwrites its entry, so one id doesn't gather several entries
// with different sources.
static GameInfoEntity& PurchaseOf(GameInfoContext& gameInfo, const std::string& productId) {
    for (GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::PurchaseInProgress()).entities())
        if (entity.purchaseInProgress().ProductId == productId) return entity;
    return gameInfo.CreateEntity();
}

static void Remember(GameInfoContext& gameInfo, const PurchaseRequest& request, bool isSilent) {
    PurchaseOf(gameInfo, request.ProductId)
        .ReplacePurchaseInProgress(request.ProductId, request.StoreId, request.Source, request.ItemId, request.PriceUsd,
                                   isSilent);
}

/// The page around the game may have a shop of its own.
static bool SellsOnPage(Contexts& contexts, const PurchaseRequest& request) {
    PageOrder order{request.Product, request.ProductId, request.ItemId, request.Shop, request.Source, request.StoreId};
    for (const SpecialSaleItem& item : request.Items)
        order.Items.push_back(
            {item.Amount, item.Discount, item.CrossAmount, item.Image, item.TemplateId, item.Title, item.Type});
    // A false here means that the page doesn't take the order, and Begin goes on with the shop.
    if (!contexts.dI().application()->ExternalCall("page.bg.user.facebook.purchase", WriteRequestBody(order)))
        return false;
    // EndPageSale accepts an answer from the page only while this is set, so it is set once the
    // order has been taken.
    contexts.purchases().ReplacePageSale(request.ProductId);
    return true;
}

/// Once its shop has been asked for it, anything can be bought.
static void Begin(Contexts& contexts, const PurchaseRequest& request) {
    if (SellsOnPage(contexts, request)) return;
    PurchasesContext& purchases = contexts.purchases();
    // A product that is new to the catalogue needs the shop to initialize again. The command below
    // can be set at once all the same: PurchaseProductsSystem leaves it alone until that is over.
    if (!IsInCatalogue(purchases, request.ProductId)) {
        AddConsumableProduct(purchases, request.ProductId);
        purchases.isReInitStore(true);
    }
    purchases.ReplaceBuyProductCommand(request.ItemId, request.ProductId, request.StoreId, request.Source);
}

/// For a payment. The same popup waits for other things, too.
static bool IsPlayerWaiting(PopupContext& popups) {
    const PopupEntity* waiting = GetPopupEntity(popups, GamePopup::Waiting);
    return waiting && waiting->popupRequest().Show && waiting->hasPurchaseProductId();
}

/// Of a payment that ends late the player hears after the match. That one still takes its time is told once.
static void TellResult(Contexts& contexts, const PurchasedProductComponent& product) {
    // Without a popup waiting for a payment the result counts as late. A cancellation never does,
    // so its popup is requested at once, even after HasSatDown.
    const bool isLate =
        !IsPlayerWaiting(contexts.popup()) && product.FailureReason != StoreFailureReason::UserCancelled;
    if (isLate && product.FailureReason == StoreFailureReason::ExistingPurchasePending) return;
    const PurchaseInProgressComponent* purchase = GetPurchaseInProgress(contexts.gameInfo(), product.Id);
    // Whoever has just bought isn't offered more.
    if (product.IsSuccessful) contexts.gameInfo().isDropPotential(false);
    // Without an entry in progress there is no silent flag to read, so a success is shown and its
    // source is "unknown".
    if (product.IsSuccessful && purchase && purchase->Silent) return;
    // Each result gets a popup of its own.
    PopupEntity& popup = contexts.popup().CreateEntity();
    popup.AddPurchaseResultPopup(product.IsSuccessful, product.FailureReason, purchase ? purchase->Source : "unknown");
    // A late result that can't be shown yet keeps its popup entity without a request, which is the
    // mark that FindUntoldResult looks for.
    if (!isLate || !HasSatDown(contexts.gameFlow())) ReplacePopupRequest(popup, EconomyPopup::PurchaseResult, true);
}

static PopupEntity* FindUntoldResult(PopupContext& popups) {
    for (PopupEntity& popup : popups.GetGroup(PopupMatcher::PurchaseResultPopup()).entities())
        if (!popup.hasPopupRequest()) return &popup;
    return nullptr;
}

/// Takes a purchase from the tap to the wallet, and tells how it ended.
void PurchaseFeature(ecs::Feature& feature, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();

    // The functions that build purchase requests read this switch to choose which ids they send.
    OnConfig(feature, "SetupPurchasesFeatureSystem", contexts, [&](const ConfigSignature&) {
        contexts.purchases().isUniqueIdEnabled(IsPurchaseUniqueIdFeatureOn(gameInfo));
    });
    feature.On("HandlePurchaseRequestSystem", gameInfo, {GameInfoMatcher::SendPurchaseRequest()},
               [&](GameInfoEntity& entity) {
                   contexts.gameFlow().ReplaceControlFullscreen(false);
                   const PurchaseRequest& request = *entity.sendPurchaseRequest().Request;
                   Remember(gameInfo, request, entity.isPurchaseSilent());
                   Begin(contexts, request);
                   // Marks the entity for CleanupPurchaseRequestSystem. It is destroyed only at
                   // the end of the frame, so the other system that reacts to SendPurchaseRequest
                   // still finds it.
                   entity.isPurchaseRequestSent(true);
               });
    // The page around the game may sell something by itself.
    feature.On("RemoveWaitingWhenPurchasedSystem", contexts.input(), {InputMatcher::JsPurchaseBeginTopStore()}, [&] {
        // The entry and the page sale below share one product id, by which TellResult finds the
        // source when the page has answered.
        Remember(gameInfo, {.ItemId = "0", .ProductId = "", .StoreId = TopPanel, .Source = TopPanel}, false);
        contexts.purchases().ReplacePageSale("");
        ShowWaiting(contexts.popup(), false);
    });
    feature.On("ShowWaitingOnSendPurchaseRequestSystem", gameInfo, {GameInfoMatcher::SendPurchaseRequest()},
               [&](const GameInfoEntity& entity) {
                   // The product id that this leaves on the waiting popup also starts the time
                   // limit in EndLongWaitingSystem.
                   ShowPurchaseInProgress(contexts.popup(), entity.sendPurchaseRequest().Request->ProductId);
               });
    // Has to run before the waiting popup is closed below, since TellResult judges by that popup
    // whether the result is late.
    feature.On("ListenStoreMobilePurchasesSystem", contexts.purchases(), {PurchasesMatcher::PurchasedProduct()},
               [&](const PurchasesEntity& entity) { TellResult(contexts, entity.purchasedProduct()); });
    feature.On("RemoveWaitingMobilePurchasedSystem", contexts.purchases(), {PurchasesMatcher::PurchasedProduct()}, [&] {
        if (IsPlayerWaiting(contexts.popup())) ShowWaiting(contexts.popup(), false);
    });
    // Showing a result gives its popup a request, so the next search skips it and several late
    // results are told one by one. The action dereferences what the condition has found, so it may
    // run only while that holds.
    InQuietLobby(
        feature, "TellLatePurchaseSystem", contexts, [&] { return FindUntoldResult(contexts.popup()); },
        [&] { ReplacePopupRequest(*FindUntoldResult(contexts.popup()), EconomyPopup::PurchaseResult, true); });
    feature.AtFrameEnd("CleanupPurchaseRequestSystem", [&] {
        for (GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::PurchaseRequestSent()).entities())
            entity.Destroy();
    });
}

}  // namespace game
