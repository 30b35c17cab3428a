/*
 * Downloads the background and package pictures of the coin store and keeps them in the game
 * resources, where they are found by store or package id. A new store or a wish to refresh starts
 * LoadStore, which begins one load for the background and one for each package. A mark entity
 * stands for every load under way; when marks come or go, the last system works out whether the
 * store is ready to show. That makes the order inside Load matter: mark, download, pictures, and
 * only then the removal of the mark.
 */
#include "economy/store/StorePictures.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "ecs/Systems.h"
#include "engine/rx/Observable.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"

namespace game {

/// The entity with the component of that id; null without one.
template <class TComponent>
static GameResourcesEntity* Find(GameResourcesContext& resources, int TComponent::*id, int value) {
    // Walks through all entities and takes the first match. The member pointer names both the
    // component type and the field to compare, so callers needn't spell out the type.
    for (GameResourcesEntity& entity : resources.entities())
        if (const auto* component = entity.Find<TComponent>(); component && component->*id == value) return &entity;
    return nullptr;
}

const StoreResourcesComponent* FindStorePictures(GameResourcesContext& resources, int storeId) {
    const GameResourcesEntity* entity = Find(resources, &StoreResourcesComponent::StoreId, storeId);
    return entity ? &entity->storeResources() : nullptr;
}

const StoreItemResourcesComponent* FindStoreItemPictures(GameResourcesContext& resources, int itemId) {
    const GameResourcesEntity* entity = Find(resources, &StoreItemResourcesComponent::ItemId, itemId);
    return entity ? &entity->storeItemResources() : nullptr;
}

/// Once at a time: meanwhile there is a mark. Without an answer the pictures stay as they were.
template <class TMark, class TPictures>
static void Load(Contexts& contexts, int TMark::*markId, int TPictures::*picturesId, int id,
                 const engine::Observable<TPictures>& pictures) {
    GameResourcesContext& resources = contexts.gameResources();
    if (Find(resources, markId, id)) return;
    // The mark has to exist before the download starts: both callbacks look it up and use it
    // without a null check, and a package without addresses can be answered at once.
    resources.CreateEntity().Put(TMark{id});
    // The callbacks may run after Load has returned, so the id and member pointers are copied;
    // only the context is held by reference.
    const auto onLoaded = [=, &resources](const TPictures& loaded) {
        // Pictures already known for this id are replaced on their own entity, so that there is
        // never a second one for Find to miss.
        GameResourcesEntity* known = Find(resources, picturesId, id);
        (known ? *known : resources.CreateEntity()).Put(loaded);
        // Comes after the pictures are stored, because the removal sets off the check that looks
        // for them.
        Find(resources, markId, id)->Destroy();
    };
    const auto onFailure = [=, &resources](std::exception_ptr failure) {
        Log().Warning("The store lacks a picture: {0}", engine::WhatOf(failure));
        // A failure removes the mark too, so that a later refresh can try again. Without earlier
        // pictures for this id the store stays unready.
        Find(resources, markId, id)->Destroy();
    };
    pictures(onLoaded, onFailure).Forget();
}

static void LoadBackground(Contexts& contexts, const StoreComponent& store) {
    const int id = store.Id;
    // The dynamic background wins when it has an address; the plain one is the fallback.
    const std::string& url = store.BackgroundDynamicUrl.empty() ? store.BackgroundUrl : store.BackgroundDynamicUrl;
    Load(contexts, &CoinStoreAssetsIsLoadingComponent::StoreIndex, &StoreResourcesComponent::StoreId, id,
         contexts.dI().spriteLoader()->LoadFromUrl(url, {}).Map([id](const engine::SpritePtr& background) {
             return StoreResourcesComponent{id, background};
         }));
}

/// None without an address.
static engine::Observable<engine::SpritePtr> Picture(Contexts& contexts, const std::string& url) {
    // An empty picture instead of no answer at all: Zip waits for a value from each of its
    // sources, and a package without a bonus would otherwise never finish loading.
    if (url.empty()) return engine::rx::Just(engine::SpritePtr());
    return contexts.dI().spriteLoader()->LoadFromUrl(url, {});
}

static void LoadItem(Contexts& contexts, const StoreItemComponent& item) {
    const int id = item.Id;
    // Gives the bonus picture at that place, or an empty one when the package has fewer icons.
    // Only places 0 and 1 are loaded.
    const auto bonus = [&](std::size_t place) {
        return Picture(contexts, place < item.Icons.size() ? item.Icons[place] : "");
    };
    Load(contexts, &CoinStoreItemAssetsIsLoadingComponent::StoreItemIndex, &StoreItemResourcesComponent::ItemId, id,
         engine::rx::Zip(Picture(contexts, item.StoreIconUrl), bonus(0), bonus(1)).Map([id](const auto& pictures) {
             const auto& [icon, first, second] = pictures;
             return StoreItemResourcesComponent{id, icon, first, second};
         }));
}

/// What is there already costs no download.
static void LoadStore(Contexts& contexts) {
    // Without a store there is nothing to load yet. It is asked for, and its arrival brings
    // control back here through the Store system.
    if (!contexts.gameInfo().hasStore()) return contexts.gameInfo().isStoreUpdateRequired(true);
    LoadBackground(contexts, contexts.gameInfo().store());
    for (const GameInfoEntity& item : contexts.gameInfo().GetGroup(GameInfoMatcher::StoreItem()).entities())
        LoadItem(contexts, item.storeItem());
}

// Needs a store to be there, which the caller checks first. Pictures left from an earlier load
// count as well, since only the id is compared.
static bool IsComplete(Contexts& contexts) {
    GameResourcesContext& resources = contexts.gameResources();
    const auto items = contexts.gameInfo().GetGroup(GameInfoMatcher::StoreItem()).entities();
    return FindStorePictures(resources, contexts.gameInfo().store().Id) &&
           std::ranges::all_of(items, [&](const GameInfoEntity& item) {
               return FindStoreItemPictures(resources, item.storeItem().Id);
           });
}

/// Loads what the store of coins looks like, and says when all of it is there.
void RefreshCoinsStoreAssetsFeature(ecs::Feature& pictures, Contexts& contexts) {
    GameResourcesContext& resources = contexts.gameResources();
    static const auto onItsWay = GameResourcesMatcher::AnyOf(
        {GameResourcesMatcher::CoinStoreAssetsIsLoading(), GameResourcesMatcher::CoinStoreItemAssetsIsLoading()});

    pictures.On("RefreshMissingCoinsStoreSystem", resources, {GameResourcesMatcher::RefreshAssets()},
                [&] { LoadStore(contexts); });
    pictures.On("RefreshCoinsStoreAssetsSystem", contexts.gameInfo(), {GameInfoMatcher::Store()},
                [&] { LoadStore(contexts); });
    // Runs whenever a mark comes or goes. A store with three packages begins with up to four
    // marks, one of them for the background, and the store can become ready only when the last has
    // gone.
    pictures.On("CheckCoinsStoreAssetsAreLoadedSystem", resources, {ecs::AddedOrRemoved(onItsWay)}, [&] {
        const bool hasStore = contexts.gameInfo().hasStore(), isLoading = resources.GetGroup(onItsWay).count() > 0;
        if (hasStore) contexts.gameInfo().isStoreResourcesUpdating(isLoading);
        // The order keeps IsComplete from reading a store that isn't there. No marks alone isn't
        // enough, since failed loads remove theirs too.
        resources.isStoreIsReadyToShow(hasStore && !isLoading && IsComplete(contexts));
    });
}

}  // namespace game
