#pragma once

namespace game {

class GameResourcesContext;
struct StoreItemResourcesComponent;
struct StoreResourcesComponent;

/// What has been loaded for the store of coins, or for one of its packages; null as long as it hasn't.
const StoreResourcesComponent* FindStorePictures(GameResourcesContext& resources, int storeId);
const StoreItemResourcesComponent* FindStoreItemPictures(GameResourcesContext& resources, int itemId);

}  // namespace game
