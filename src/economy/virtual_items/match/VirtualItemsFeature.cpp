#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/VirtualItems.h"

namespace game {

/// What the store shows, kind by kind.
static void SortItems(Contexts& contexts) {
    std::vector<const GameInfoEntity*> listed;
    for (const GameInfoEntity& entity : contexts.gameInfo().GetGroup(GameInfoMatcher::CanShowInStore()).entities())
        listed.push_back(&entity);
    std::ranges::stable_sort(listed, {}, [](const GameInfoEntity* entity) {
        return std::pair(entity->canShowInStore().Priority, entity->canShowInStore().Order);
    });
    std::map<Categories, std::vector<StoreItemInfo>> sorted;
    for (const GameInfoEntity* entity : listed) {
        const VirtualItemComponent& item = entity->virtualItem();
        if (item.Category == Categories::Gifts) continue;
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

/// The items that a player uses in a match: each side sees those of the other.
void VirtualItemsFeature(ecs::Feature& items, Contexts& contexts) {
    items.On("VirtualItemsSortSystem", contexts.gameInfo(), {AddedOrRemoved(GameInfoMatcher::CanShowInStore())},
             [&] { SortItems(contexts); });
}

}  // namespace game
