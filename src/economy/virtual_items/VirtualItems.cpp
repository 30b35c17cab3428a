/*
 * Finds items, icons, used items and bundles by walking the entities of a context and giving back
 * the first match, or null. Nothing is cached, so a result tells how things stand at that moment.
 * SetVirtualItem builds on FindUsedItem to keep a single entity for a kind and side, and the match
 * features read and clear those entities.
 */
#include "economy/virtual_items/VirtualItems.h"

#include <boost/algorithm/string.hpp>

#include "backend/hubs/GameplayHub.h"
#include "backend/hubs/HubCalls.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/VirtualItems.h"
#include "gameinfo/PlayerInfos.h"
#include "util/Enum.h"
#include "util/Texts.h"

namespace game {

// Points into the entity's own component, so use it at once and copy what a later callback needs.
const VirtualItemComponent* FindVirtualItem(GameInfoContext& gameInfo, int id) {
    for (const GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::VirtualItem()).entities())
        if (entity.virtualItem().Id == id) return &entity.virtualItem();
    return nullptr;
}

const VirtualStoreItemResourceComponent* FindItemIcon(GameResourcesContext& resources, int id) {
    for (const GameResourcesEntity& entity :
         resources.GetGroup(GameResourcesMatcher::VirtualStoreItemResource()).entities())
        if (entity.virtualStoreItemResource().ItemId == id) return &entity.virtualStoreItemResource();
    return nullptr;
}

// Below ten an X goes in front: 9 gives "X9", 10 gives "10".
std::string ToUsesFormat(int uses) { return (uses < 10 ? "X" : "") + std::to_string(uses); }

std::string BundleNameOf(const VirtualItemComponent& item) {
    return boost::to_lower_copy(ToText(item.Category)) + (item.IsPermanent ? "/permanent/" : "/") +
           ToBundleAcceptableName(boost::trim_copy(item.Name));
}

VirtualItemsEntity* FindUsedItem(VirtualItemsContext& items, VirtualItemType type, GameplayPlayerType player) {
    for (VirtualItemsEntity& entity : items.GetGroup(VirtualItemsMatcher::VirtualItemUsed()).entities())
        if (entity.virtualItemUsed().Type == type && entity.virtualItemUsed().PlayerType == player) return &entity;
    return nullptr;
}

void SetVirtualItem(VirtualItemsContext& items, int itemId, VirtualItemType type, GameplayPlayerType player) {
    // Replacing in place keeps it at one entity per kind and side, which FindUsedItem relies on as
    // it stops at the first.
    VirtualItemsEntity* used = FindUsedItem(items, type, player);
    (used ? *used : items.CreateEntity()).ReplaceVirtualItemUsed(itemId, type, player);
}

engine::AssetBundlePtr FindItemBundle(VirtualItemsContext& items, int itemId) {
    for (const VirtualItemsEntity& entity : items.GetGroup(VirtualItemsMatcher::VirtualItemAssetBundle()).entities())
        if (entity.virtualItemAssetBundle().ItemId == itemId) return entity.virtualItemAssetBundle().Bundle;
    return nullptr;
}

void TellOfItem(Contexts& contexts, gameplayhub::Method method, int itemId) {
    // Without a player entity there is no id to send, and the call is left out.
    if (const GameInfoEntity* player = PlayerEntity(contexts.gameInfo()))
        MakeSimpleCall(contexts.backend(), method,
                       GameplayHub::CreateVirtualItemWithHash(player->playerInfo().Id, itemId));
}

}  // namespace game
