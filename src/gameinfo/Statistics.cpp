#include "gameinfo/Statistics.h"

#include "contexts/Contexts.h"
#include "contexts/GameResources.h"

namespace game {

engine::SpritePtr FindItemIcon(Contexts& contexts, int itemId) {
    for (const GameResourcesEntity& entity :
         contexts.gameResources().GetGroup(GameResourcesMatcher::VirtualStoreItemResource()).entities())
        if (entity.virtualStoreItemResource().ItemId == itemId) return entity.virtualStoreItemResource().Icon;
    return nullptr;
}

}  // namespace game
