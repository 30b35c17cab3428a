#include "economy/virtual_items/VirtualItems.h"

#include <boost/algorithm/string.hpp>

#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "util/Enum.h"
#include "util/Texts.h"

namespace game {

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

std::string ToUsesFormat(int uses) { return (uses < 10 ? "X" : "") + std::to_string(uses); }

std::string BundleNameOf(const VirtualItemComponent& item) {
    return boost::to_lower_copy(ToText(item.Category)) + (item.IsPermanent ? "/permanent/" : "/") +
           ToBundleAcceptableName(boost::trim_copy(item.Name));
}

}  // namespace game
