/*
 * Keeps the VirtualItemUsed entities in step with events. UseSended creates or replaces one
 * through Use, ReceiveUnUsed ends those that match, and a match result or a state outside gameplay
 * ends them all. Both events are entities that are destroyed once handled, after a store update
 * has been asked for. Apart from that, the store list is sorted when its entries change, and cups
 * are deselected if their feature is off.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/requests/SelectVirtualItemRequest.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/VirtualItems.h"
#include "economy/virtual_items/VirtualItems.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"

namespace game {

/// What the store shows, kind by kind.
static void SortItems(Contexts& contexts) {
    std::vector<const GameInfoEntity*> listed;
    for (const GameInfoEntity& entity : contexts.gameInfo().GetGroup(GameInfoMatcher::CanShowInStore()).entities())
        listed.push_back(&entity);
    // By priority, then by order, the lowest first: (1, 5) comes before (2, 0). Equal pairs keep
    // the order of the group.
    std::ranges::stable_sort(listed, {}, [](const GameInfoEntity* entity) {
        return std::pair(entity->canShowInStore().Priority, entity->canShowInStore().Order);
    });
    std::map<Categories, std::vector<StoreItemInfo>> sorted;
    for (const GameInfoEntity* entity : listed) {
        // An entity with CanShowInStore must also carry a VirtualItem, which is read here without
        // asking.
        const VirtualItemComponent& item = entity->virtualItem();
        if (item.Category == Categories::Gifts) continue;
        // The counter shows the uses left, or with none left what a purchase brings: with 10 per
        // purchase, 3 left shows 3 and 0 left shows 10.
        sorted[item.Category].push_back({.Id = item.Id,
                                         .Name = item.Name,
                                         .Counter = item.UsesLeft > 0 ? item.UsesLeft : item.UsesPerPurchase,
                                         .Price = item.Price,
                                         .State = item.State,
                                         .IsPermanent = item.IsPermanent,
                                         .IsInUse = item.IsInUse});
    }
    contexts.virtualItems().ReplaceSortedItemsToShow(sorted);
}

/// Gifts lie on the other side of the board.
static void Use(Contexts& contexts, const UseSendedComponent& use) {
    const VirtualItemComponent* item = FindVirtualItem(contexts.gameInfo(), use.ItemId);
    if (!item) return;
    GameplayPlayerType side = use.PlayerType;
    // PlayerType names the giver, so a gift from Player goes to Opponent and one from Opponent to
    // Player.
    if (item->Category == Categories::Gifts)
        side = side == GameplayPlayerType::Opponent ? GameplayPlayerType::Player : GameplayPlayerType::Opponent;
    SetVirtualItem(contexts.virtualItems(), item->Id, static_cast<VirtualItemType>(item->Category), side);
}

template <class TCondition>
static void EndUse(VirtualItemsContext& items, TCondition condition) {
    for (VirtualItemsEntity& entity : items.GetGroup(VirtualItemsMatcher::VirtualItemUsed()).entities())
        if (condition(entity.virtualItemUsed())) entity.Destroy();
}

/// The items that the players use in a match: each side sees those of the other.
void VirtualItemsFeature(ecs::Feature& feature, Contexts& contexts) {
    VirtualItemsContext& items = contexts.virtualItems();
    GameInfoContext& gameInfo = contexts.gameInfo();
    const auto endAll = [&] { EndUse(items, [](const VirtualItemUsedComponent&) { return true; }); };

    feature.On("VirtualItemsMatchCompletedSystem", contexts.gameplay(), {GameplayMatcher::ReadyToShowMatchResult()},
               endAll);
    // endAll is copied in, being a local that is gone by the time the handler runs.
    feature.On("VirtualItemsMatchLeftSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, [=, &contexts] {
        if (!IsIn(contexts.gameFlow(), GameState::Gameplay)) endAll();
    });
    feature.On("VirtualItemsRecievedUnUsedSystem", items, {VirtualItemsMatcher::ReceiveUnUsed()},
               [&](VirtualItemsEntity& event) {
                   const auto [itemId, player] = event.receiveUnUsed();
                   // Both id and side must match, or the same item used by the other side would go
                   // too.
                   EndUse(items, [itemId = itemId, player = player](const VirtualItemUsedComponent& used) {
                       return used.ItemId == itemId && used.PlayerType == player;
                   });
                   gameInfo.isVirtualItemsStoreUpdateRequired(true);
                   event.Destroy();
               });
    feature.On("VirtualItemsHandleUseSendedSystem", items, {VirtualItemsMatcher::UseSended()},
               [&](VirtualItemsEntity& event) {
                   // Use reads the component inside the event, so the event is destroyed last.
                   Use(contexts, event.useSended());
                   gameInfo.isVirtualItemsStoreUpdateRequired(true);
                   event.Destroy();
               });
    // Removal counts as well, so that an item which is no longer shown leaves the list.
    feature.On("VirtualItemsSortSystem", gameInfo, {AddedOrRemoved(GameInfoMatcher::CanShowInStore())},
               [&] { SortItems(contexts); });
    feature.On("UnuseCupsIfFeatureDisabledSystem", gameInfo, {GameInfoMatcher::VirtualItem()},
               [&](const GameInfoEntity& entity) {
                   const VirtualItemComponent& item = entity.virtualItem();
                   // Until the config is there the switch can't be judged, and nothing is sent.
                   // The item itself isn't changed here; only the request to stop using it goes
                   // out.
                   if (item.Category == Categories::Cups && item.IsInUse && gameInfo.hasConfig() &&
                       !IsEngineCupsFeatureOn(gameInfo))
                       Tell(contexts, SelectVirtualItemRequest{.Use = false, .ItemID = item.Id});
               });
}

}  // namespace game
