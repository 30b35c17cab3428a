/*
 * Keeps the catalogue of items current and works out from it what the store lists. Reactive
 * systems form a chain: a flag starts two requests, their joined answers replace the item
 * entities, these are checked against the bundle manifest, then ranked and given a place, and the
 * ranked ones get their icons. Level progress, purchases, the lobby and an input event raise the
 * same flag. New items are marked on the side, and a mark goes once the server has answered that
 * its category was seen.
 */
#include <boost/algorithm/string/join.hpp>
#include <set>

#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/requests/GetStoreItemsRequest.h"
#include "backend/requests/GetVirtualItemsStoreRequest.h"
#include "backend/requests/StoreItemAckRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "contexts/VirtualItems.h"
#include "economy/virtual_items/VirtualItems.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/EconomyPopup.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "resources/Downloads.h"
#include "resources/IAssetBundleLoader.h"
#include "util/Collections.h"
#include "util/Logger.h"

namespace game {

/// What an item is comes in one answer, what it costs and whether the player has it in the other.
static void TakeOver(GameInfoContext& gameInfo, const virtualitems::Store& catalogue, const itemstore::Store& stock) {
    // The old entities go before new ones are made, so an item missing from the new answers
    // doesn't linger and one that stays isn't there twice. Pointers to the old components must not
    // be kept across this.
    for (GameInfoEntity& item : gameInfo.GetGroup(GameInfoMatcher::VirtualItem()).entities()) item.Destroy();
    for (const virtualitems::StoreItem& item : catalogue.StoreItems) {
        const auto sold = std::ranges::find(stock.StoreItems, item.ID, &itemstore::StoreItem::ID);
        const auto category = FromWire(item.Category, Categories::Gifts);
        // An item needs both halves. One that the stock doesn't know has no price or state and is
        // left out; an id that only the stock knows isn't looked at, as the loop goes over the
        // catalogue.
        if (sold == stock.StoreItems.end()) continue;
        gameInfo.CreateEntity().Put(VirtualItemComponent{.Id = item.ID,
                                                         .AssetUrl = item.AssetUrl,
                                                         .CanUse = item.CanUse,
                                                         .Category = category,
                                                         .Name = item.Name,
                                                         .SoundUrl = item.SoundUrl,
                                                         .IconUrl = item.IconUrl,
                                                         .MinXpLevel = sold->MinXPLevel,
                                                         .Price = sold->Price,
                                                         .Currency = FromWire(sold->Currency, Currencies::Coins),
                                                         .UsesPerPurchase = sold->UsesPerPurchase,
                                                         .UsesLeft = sold->UsesLeft,
                                                         .IsInStore = sold->IsInStore,
                                                         .Xp = sold->XP,
                                                         .Popularity = sold->Popularity,
                                                         .IsInUse = sold->IsInUse,
                                                         .IsPermanent = item.IsPermanent,
                                                         .State = sold->State});
    }
}

/// Until there is an answer the catalogue stays as it is. Ending the question lets go of an answer that is no longer
/// true.
static engine::Subscription UpdateCatalogue(Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    const auto onAnswers = [&](const auto& answers) {
        const auto& [catalogue, stock] = answers;
        // Both answers have to be good, because TakeOver begins by destroying what is there. A
        // single refusal keeps the old catalogue.
        if (!catalogue.isRefused() && !stock.isRefused()) TakeOver(gameInfo, catalogue.Response, stock.Response);
        // Lowered after a refusal as well, or ToggleItemsStore would go on ignoring the player.
        gameInfo.isVirtualItemsStoreUpdating(false);
    };
    const auto onFailure = [&](std::exception_ptr) { gameInfo.isVirtualItemsStoreUpdating(false); };
    // Zip waits for both answers, in whichever order they come, and hands them over together. Each
    // request has the failure handler, so either can lower the flag without the other.
    return engine::rx::Zip(SendPatiently(contexts, GetVirtualItemsStoreRequest(), onFailure),
                           SendPatiently(contexts, GetStoreItemsRequest(), onFailure))(onAnswers);
}

/// What nobody could see at the table isn't sold. Mascots at least have their icon, and gifts aren't sold here.
static void HideNotImplemented(Contexts& contexts) {
    const std::vector<std::string>& bundles = contexts.dI().assetBundleLoader()->ManifestBundlesNames();
    std::vector<std::string> hidden;
    for (GameInfoEntity& entity : contexts.gameInfo().GetGroup(GameInfoMatcher::VirtualItem()).entities()) {
        const VirtualItemComponent& item = entity.virtualItem();
        // Categories other than mascots and gifts need their bundle in the manifest; the count
        // serves as yes or no.
        const bool isShown = item.Category == Categories::Mascots || item.Category == Categories::Gifts ||
                             std::ranges::count(bundles, BundleNameOf(item));
        // Written both ways, so an item that was hidden can come back once its bundle is listed.
        entity.isNotSupportedInEngine(!isShown);
        if (!isShown) hidden.push_back(BundleNameOf(item));
    }
    if (!hidden.empty()) Log().Warning("Virtual items that was hidden: [{0}]", boost::join(hidden, "],["));
}

/// Where an item stands in the store, from 1; 0 when it isn't there.
static int PriorityOf(const VirtualItemComponent& item) {
    // An item that is no longer sold keeps its place while the player has uses of it left.
    if (!item.IsInStore && !item.UsesLeft) return 0;
    switch (item.State) {
        case ItemState::Equipped: return 1;
        case ItemState::New: return 2;
        case ItemState::ReadyToUse: return 3;
        // What can't be had for coins isn't offered: an item ready to buy in another currency gets
        // 0 and drops out, while the same item, once equipped, would get 1.
        case ItemState::ReadyToBuy: return item.Currency == Currencies::Coins ? 4 : 0;
        case ItemState::Locked: return item.Currency == Currencies::Coins ? 5 : 0;
    }
    // Reached only when State holds a value outside the cases above; such an item isn't listed.
    return 0;
}

/// What is in use comes first, most uses left in front; the rest begins with the dearest.
static void ListItems(GameInfoContext& gameInfo) {
    // Groups by priority, in rising order. It points at the entities themselves, so none of them
    // may be destroyed before the places are given out.
    std::map<int, std::vector<GameInfoEntity*>> listed;
    for (GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::VirtualItem()).entities()) {
        // The old place goes first, so an item that drops out loses it, and AddCanShowInStore
        // below meets no leftover.
        if (entity.hasCanShowInStore()) entity.RemoveCanShowInStore();
        const VirtualItemComponent& item = entity.virtualItem();
        const bool isOn = item.Category != Categories::Cups || IsEngineCupsFeatureOn(gameInfo);
        const int priority = PriorityOf(item);
        if (isOn && priority && !entity.isNotSupportedInEngine()) listed[priority].push_back(&entity);
    }
    for (auto& [priority, items] : listed) {
        // Sorts downwards and leaves ties as they were found. Items in use with 5, 9 and 5 uses
        // left become 9, 5, 5, and the two fives keep their order. The other priorities compare
        // prices.
        std::ranges::stable_sort(items, std::greater(), [priority = priority](const GameInfoEntity* entity) {
            const VirtualItemComponent& item = entity->virtualItem();
            return priority == 1 ? static_cast<float>(item.UsesLeft) : item.Price;
        });
        // The order starts from 0 in each priority: two items in use and a new one get (1, 0), (1,
        // 1) and (2, 0).
        for (int order = 0; GameInfoEntity * item : items) item->AddCanShowInStore(priority, order++);
    }
}

/// One that didn't come is asked for again with the next catalogue.
static void LoadIcons(Contexts& contexts, std::set<int>& loading) {
    GameResourcesContext& resources = contexts.gameResources();
    for (const GameInfoEntity& entity : contexts.gameInfo().GetGroup(GameInfoMatcher::CanShowInStore()).entities()) {
        const int id = entity.virtualItem().Id;
        // An icon that is there already is skipped, and so is one on its way: insert reports false
        // for an id that is still in the set.
        if (FindItemIcon(resources, id) || !loading.insert(id).second) continue;
        const auto onLoaded = [&, id](const engine::SpritePtr& icon) {
            // Let go even when the icon came back null, or the id would stay in the set and block
            // the next attempt.
            loading.erase(id);
            if (icon) resources.CreateEntity().AddVirtualStoreItemResource(id, icon);
        };
        const auto onFailure = [&, id](std::exception_ptr) { loading.erase(id); };
        // Forget lets the load run on with nobody holding it. The callbacks refer to the set after
        // this function has returned, so loading has to be the one the feature keeps and not a
        // local one.
        LoadPicture(contexts, entity.virtualItem().IconUrl)(onLoaded, onFailure).Forget();
    }
}

static void MarkNewItems(Contexts& contexts) {
    VirtualItemsContext& items = contexts.virtualItems();
    // Begins with the marks that exist. The insert below then tests and records in one step, so an
    // item that stays New over several catalogues has one mark. Marks are entities of their own
    // and outlive the replacing of the items.
    std::set<int> marked;
    for (const VirtualItemsEntity& mark : items.GetGroup(VirtualItemsMatcher::NewVirtualItem()).entities())
        marked.insert(mark.newVirtualItem().Id);
    for (const GameInfoEntity& entity : contexts.gameInfo().GetGroup(GameInfoMatcher::VirtualItem()).entities()) {
        const VirtualItemComponent& item = entity.virtualItem();
        if (item.State == ItemState::New && marked.insert(item.Id).second)
            items.CreateEntity().AddNewVirtualItem(item.Id);
    }
}

/// The player has seen the new items of the category: the server is told once.
static void AcknowledgeNewItems(Contexts& contexts, Categories category) {
    const auto marks = contexts.virtualItems().GetGroup(VirtualItemsMatcher::NewVirtualItem());
    std::vector<int> seen;
    for (VirtualItemsEntity& mark : marks.entities()) {
        const VirtualItemComponent* item = FindVirtualItem(contexts.gameInfo(), mark.newVirtualItem().Id);
        // Passes over marks whose item has left the catalogue, belongs to another category, or was
        // already sent and awaits its answer.
        if (!item || item->Category != category || mark.isSendStoreItemAck()) continue;
        // Raised before sending, so that returning to the category while the answer is pending
        // doesn't send the same ids again.
        mark.isSendStoreItemAck(true);
        seen.push_back(item->Id);
    }
    if (seen.empty()) return;
    // Looks the marks up by id when the answer comes, instead of keeping references to entities
    // that may be gone by then.
    const auto ofSeen = [marks, seen](auto action) {
        for (VirtualItemsEntity& mark : marks.entities())
            if (std::ranges::count(seen, mark.newVirtualItem().Id)) action(mark);
    };
    const auto onAnswer = [ofSeen](const auto&) { ofSeen([](VirtualItemsEntity& mark) { mark.Destroy(); }); };
    const auto onFailure = [ofSeen, seen](std::exception_ptr failure) {
        std::string ids;
        for (const int id : seen) ids += (ids.empty() ? "" : ",") + std::to_string(id);
        Log().Warning("Error during making StoreItemAckRequest([{0}]). {1}", ids, engine::WhatOf(failure));
        // Lowering the flag lets these marks be sent again the next time their category is
        // reported.
        ofSeen([](VirtualItemsEntity& mark) { mark.isSendStoreItemAck(false); });
    };
    contexts.dI().requestManager()->Send(StoreItemAckRequest{.ItemIds = seen})(onAnswer, onFailure).Forget();
}

/// The store of items: what there is, what the player has of it, and what is new.
void VirtualItemsStoreFeature(ecs::Feature& store, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    GameFlowContext& gameFlow = contexts.gameFlow();
    PopupContext& popups = contexts.popup();
    const auto refresh = [&] { gameInfo.isVirtualItemsStoreUpdateRequired(true); };

    // Kept by the feature, since the answers come after the system has run. A new question takes
    // the place of the one before, so an older answer can't overwrite a newer one.
    auto& question = store.Keep<engine::Subscription>();
    store.On("UpdateVirtualItemsStoreSystem", gameInfo, {GameInfoMatcher::VirtualItemsStoreUpdateRequired()}, [&] {
        // Lowered before asking, so a refresh wanted while the answers are pending can raise it
        // again and start another question.
        gameInfo.isVirtualItemsStoreUpdateRequired(false);
        question = UpdateCatalogue(contexts);
    });

    auto& manifest = store.Keep<engine::Subscription>();
    store.On("HideNotImplementedVirtualItemsSystem", gameInfo, {GameInfoMatcher::VirtualItem()}, [&] {
        // Without a loader there is no manifest to compare with, and the items stay unchecked.
        if (!contexts.dI().hasAssetBundleLoaderHolder()) return;
        // The check waits for the manifest, and a new catalogue replaces the wait of the one
        // before.
        manifest = contexts.dI().assetBundleLoader()->WhenManifestLoaded()([&](bool) { HideNotImplemented(contexts); });
    });
    // Runs when items come and again when the check changes their flag, so the places follow both.
    store.On("CheckVirtualItemsAvailabilitySystem", gameInfo,
             {GameInfoMatcher::VirtualItem(), GameInfoMatcher::NotSupportedInEngine()}, [&] { ListItems(gameInfo); });

    auto& loading = store.Keep<std::set<int>>();
    // Nothing loads during the launch; its end, the first trigger below, makes up for that. Items
    // that get their place later start the loading through the second.
    const auto loadIcons = [&] {
        if (!gameFlow.isAppLaunchInProgress()) LoadIcons(contexts, loading);
    };
    store.On("LoadVirtualItemsIconsOnAppLaunchEndedSystem", gameFlow, {Removed(GameFlowMatcher::AppLaunchInProgress())},
             loadIcons);
    store.On("LoadVirtualItemsIconsOnVirtualItemsInitedSystem", gameInfo, {GameInfoMatcher::CanShowInStore()},
             loadIcons);

    store.On("VirtualItemsUpdateOnPlayerLevelSystem", gameInfo, {GameInfoMatcher::PlayerLevelProgress()}, refresh);
    store.On("VirtualItemsUpdateOnJsSystem", contexts.input(), {InputMatcher::JsUpdateVirtualItems()}, refresh);
    store.On("VirtualItemsUpdateOnMobileSuccessPurchaseSystem", contexts.purchases(),
             {PurchasesMatcher::PurchasedProduct()}, [=](const PurchasesEntity& purchase) {
                 if (purchase.purchasedProduct().IsSuccessful) refresh();
             });
    store.On("VirtualItemsUpdateAtLobbySystem", gameFlow, {GameFlowMatcher::GameState()}, [=, &gameFlow] {
        if (IsInLobbyExtended(gameFlow)) refresh();
    });

    store.On("CloseStorePopupByOtherPopupShowSystem", popups, {PopupMatcher::PopupRequest()},
             [&](const PopupEntity& popup) {
                 const PopupRequestComponent& request = popup.popupRequest();
                 // The store's own request has to be exempt, or opening the store would close it.
                 // The waiting popup may also appear without shutting it.
                 if (request.Show && !AreEquals(request.Alias, {EconomyPopup::VirtualItemsStore, GamePopup::Waiting}) &&
                     IsShowingNow(popups, EconomyPopup::VirtualItemsStore))
                     ClosePopup(popups, EconomyPopup::VirtualItemsStore);
             });

    store.On("AddNewVirtualItemsSystem", gameInfo, {GameInfoMatcher::VirtualItem()}, [&] { MarkNewItems(contexts); });
    // The drawer sets this category when another kind comes to the front, and that counts as the
    // player having seen it.
    store.On("NotifyAboutVirtualItemWereShownSystem", contexts.virtualItems(),
             {VirtualItemsMatcher::CurrentInventoryCategory()}, [&](const VirtualItemsEntity& shown) {
                 AcknowledgeNewItems(contexts, shown.currentInventoryCategory().Value);
             });
}

}  // namespace game
