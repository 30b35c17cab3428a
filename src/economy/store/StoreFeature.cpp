/*
 * Keeps the coin store's contents up to date and opens and closes its popup. Updates start from a
 * flag in the game info, which leads to a server request; the answer replaces the store and its
 * package entities and is passed on to the page. Openings start from a request entity: OpenStore
 * checks that the store and its pictures are there, the source is remembered for later purchases,
 * and the request is destroyed at the end of the frame. The flag and the request are the only
 * links between those who ask and the systems here.
 */
#include "app/EngineServices.h"
#include "backend/Ask.h"
#include "backend/records/ResponceRoot.h"
#include "backend/records/ResponceStoreData.h"
#include "backend/requests/TryGetStoreRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "economy/store/CoinStoreClickSource.h"
#include "economy/store/OpenCoinsStore.h"
#include "economy/store/StorePictures.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"
#include "popups/Bubbles.h"
#include "popups/EconomyPopup.h"
#include "popups/LobbyPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/PopupTable.h"
#include "util/Logger.h"

namespace game {

// Replaces the whole store and merges nothing: the old package entities go first, then the new
// ones are made in the server's order. The store component comes last, because LoadStore reacts to
// it and walks the package entities, which have to be the new ones by then.
static void TakeOver(GameInfoContext& gameInfo, const ResponceStoreData& store) {
    for (GameInfoEntity& item : gameInfo.GetGroup(GameInfoMatcher::StoreItem()).entities()) item.Destroy();
    std::vector<int> ids;
    for (const coinstore::Item& item : store.Items) {
        // Read before the id is added, so the first package gets 0 and the third gets 2.
        const int order = static_cast<int>(ids.size());
        ids.push_back(item.Id);
        gameInfo.CreateEntity().Put(StoreItemComponent{.Id = item.Id,
                                                       .Name = item.Name,
                                                       .Category = item.Category,
                                                       .StoreIconUrl = item.Url,
                                                       .Icons = item.Icons,
                                                       .Price = item.Price,
                                                       .Amount = item.Amount,
                                                       .MobileStoreId = item.MobileStoreId,
                                                       .Chip = item.Chip,
                                                       .SortingOrder = order,
                                                       .ItemGuid = item.ItemGuid,
                                                       .ItemProductId = item.ItemProductId});
    }
    gameInfo.Put(StoreComponent{.Id = store.Id,
                                .Items = std::move(ids),
                                .BackgroundUrl = store.BackgroundUrl,
                                .BackgroundDynamicUrl = store.BackgroundDynamicUrl,
                                .CoinsAmountColor = store.CoinsAmountColor,
                                .PriceColor = store.PriceColor,
                                .DefaultItemId = store.DefaultItemId,
                                .TopDefaultItemId = store.TopDefaultItemId,
                                .TabTitle = store.TabTitle,
                                .BtnTitle = store.BtnTitle,
                                .IsSale = store.IsSale,
                                .OocThreshold = store.OocThreshold,
                                .LastAvgPurchases = store.LastAvgPurchases,
                                .LastPurchase = store.LastPurchase,
                                .HzRequestId = store.HzRequestId,
                                .HzDiscountInPercent = store.HzDiscountInPercent});
}

/// Without an answer the store stays as it is, until the player comes back to the lobby or asks for it, or the server
/// has news of it.
static void UpdateStore(Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    // A request made while another is under way is dropped and not queued.
    if (gameInfo.isStoreUpdating()) return Log().Warning("Store already updating... Skip request.");
    gameInfo.isStoreUpdating(true);
    AskAndWait(contexts, TryGetStoreRequest(), [&](const ResponceRoot* answer) {
        // Lowered before the answer is looked at; otherwise one failed request would block all
        // later updates.
        gameInfo.isStoreUpdating(false);
        if (!answer || !answer->Result || !answer->Data) return;
        TakeOver(gameInfo, *answer->Data);
        // The page receives the same data as JSON, and only after the game has taken it over.
        contexts.dI().application()->ExternalCall("page.backgammon.coinsStore.setStore", WriteJson(*answer->Data));
    });
}

/// The popup keeps the store that it was opened with. Whoever asks for an open store closes it.
static void OpenStore(Contexts& contexts) {
    PopupContext& popups = contexts.popup();
    // Whatever is lacking, the player sees a bubble with the reason and a fresh store is asked
    // for, so that a later attempt may succeed.
    const auto refuse = [&](const std::string& reason) {
        Log().Debug("OpenCoinsStoreSystem.OpenCoinsStore: {0}", reason);
        ShowInfoBubble(popups, reason + " Please restart application.");
        contexts.gameInfo().isStoreUpdateRequired(true);
    };
    if (!contexts.gameInfo().hasStore()) return refuse("No store was received!");
    // Asking again while the popup is still pending does nothing: it is neither withdrawn nor
    // opened twice. Only a popup already on screen is closed.
    if (IsShowingNowOrPending(popups, EconomyPopup::Store)) {
        if (IsShowingNow(popups, EconomyPopup::Store)) ClosePopup(popups, EconomyPopup::Store);
        return;
    }
    const StoreComponent& store = contexts.gameInfo().store();
    GameResourcesContext& resources = contexts.gameResources();
    // One package without pictures is enough to refuse the whole store. A store with no packages
    // passes this check.
    if (!std::ranges::all_of(store.Items, [&](int item) { return FindStoreItemPictures(resources, item); }))
        return refuse("No resources for store!");
    const StoreResourcesComponent* pictures = FindStorePictures(resources, store.Id);
    if (!pictures) return refuse("No background for store was downloaded!");
    PopupEntity& popup = *OpenPopup(popups, EconomyPopup::Store);
    // The default package is marked from the start, so the big buy button has a selection to read
    // before the player has touched anything.
    popup.AddStorePopupSelection(store.DefaultItemId);
    popup.Put(store);
    popup.AddStorePopup(pictures->Background);
}

// Popups that are merely pending are left alone and can still appear later.
static void CloseShown(PopupContext& popups, std::initializer_list<PopupAlias> aliases) {
    for (const PopupAlias alias : aliases)
        if (IsShowingNow(popups, alias)) ClosePopup(popups, alias);
}

/// The store of coins: what the server sells, and when its popup opens and closes.
void StoreFeature(ecs::Feature& store, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    PopupContext& popups = contexts.popup();

    auto& isReturning = store.Keep<bool>();
    store.On("UpdateStoreAtLobbySystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, [&] {
        // The exchange gives the old value and leaves true behind. On the first arrival in the
        // lobby it gives false, so an update is asked for only if there is no store yet; on each
        // later arrival it gives true and an update is asked for anyway.
        if (!IsInLobbyExtended(contexts.gameFlow())) return;
        // At the start the store has only just come.
        if (std::exchange(isReturning, true) || !gameInfo.hasStore()) gameInfo.isStoreUpdateRequired(true);
    });
    store.On("UpdateStoreSystem", gameInfo, {GameInfoMatcher::StoreUpdateRequired()}, [&] {
        // Lowered before the update starts, so that raising it again counts as a new change.
        gameInfo.isStoreUpdateRequired(false);
        UpdateStore(contexts);
    });
    store.On("ListenShowStoreSystem", contexts.input(), {InputMatcher::JsShowStoreMessage()}, [&] {
        // Goes through the same request as other openings, so the page's button also closes a
        // store that is showing.
        if (!contexts.gameFlow().isBlockJsTopPanelButtons()) OpenCoinsStore(contexts, CoinStoreClickSource::WEB_TAB);
    });
    store.On("OpenCoinsStoreSystem", gameInfo, {GameInfoMatcher::OpenCoinsStore()}, [&] {
        // Runs once here, however many requests are waiting; once per request, the second would
        // undo the first. The sources are replaced in turn, so the last one stays, and BuyItem
        // reads it when a package is bought.
        OpenStore(contexts);
        for (GameInfoEntity& request : gameInfo.GetGroup(GameInfoMatcher::OpenCoinsStore()).entities()) {
            gameInfo.ReplaceCoinsStoreSource(request.openCoinsStore().Source);
            // Marks the request as answered, which lets the cleanup at the end of the frame find
            // it.
            request.isCoinsStoreOpened(true);
        }
    });
    // Reacts to the request and not to its outcome: these popups close even when OpenStore refused
    // or has just closed the store.
    store.On("OpenCoinsStoreClosesOtherPopupsSystem", gameInfo, {GameInfoMatcher::OpenCoinsStore()}, [&] {
        CloseShown(popups, {LobbyPopup::Announcement, EconomyPopup::SpecialSale, EconomyPopup::DynamicSpecialSale,
                            PlatformPopup::Settings, EconomyPopup::PurchaseResult});
    });
    store.On("CloseCoinsStoreWithOpeningOtherTopLayerPopupSystem", popups, {PopupMatcher::PopupRequest()},
             [&](const PopupEntity& popup) {
                 // The store's own request is left out, or the store would close itself. Popups on
                 // lower layers may appear without closing it.
                 if (popup.popupRequest().Alias != EconomyPopup::Store &&
                     GetOverridedPopupOrderInfo(popup).PopupLayer == PopupLayer::Top)
                     CloseShown(popups, {EconomyPopup::Store});
             });
    // Two systems react to the same request, so it has to last until the frame is over. Only
    // answered requests are destroyed.
    store.AtFrameEnd("CleanupOpenCoinsStoreSystem", [&] {
        for (GameInfoEntity& request : gameInfo.GetGroup(GameInfoMatcher::CoinsStoreOpened()).entities())
            request.Destroy();
    });
}

}  // namespace game
