/*
 * Keeps the asset bundles and sounds of items loaded during a match. A used item, a changed item
 * list or a new match leads to LoadBundle, which leaves a marker entity while it waits for the
 * manifest and then the bundle. A complete bundle becomes an entity of its own, and its arrival
 * makes UnloadOldest trim the pool. Leaving gameplay unloads the bundles and drops the sounds.
 */
#include <algorithm>
#include <map>

#include "app/Features.h"
#include "app/Timers.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/VirtualItems.h"
#include "economy/virtual_items/VirtualItems.h"
#include "engine/assets/AssetBundle.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "resources/IAssetBundleLoader.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"

namespace game {

// The marker of a running load. Success and failure both destroy it, and as long as it exists
// LoadBundle won't ask again.
static VirtualItemsEntity* FindLoading(VirtualItemsContext& items, int itemId) {
    for (VirtualItemsEntity& entity : items.GetGroup(VirtualItemsMatcher::VirtualItemBundleIsLoading()).entities())
        if (entity.virtualItemBundleIsLoading().ItemId == itemId) return &entity;
    return nullptr;
}

/// The names in the manifest may say more.
static std::string FindBundleName(const std::vector<std::string>& known, const std::string& name) {
    // An exact name wins, then the first that contains it: "dice/red" finds "dice/red_dice" if the
    // manifest has no "dice/red". Without either, the name is tried as it is.
    if (std::ranges::count(known, name)) return name;
    const auto found =
        std::ranges::find_if(known, [&](const std::string& longer) { return longer.find(name) != longer.npos; });
    return found == known.end() ? name : *found;
}

/// Whether it has every picture that the table needs.
static bool IsWhole(const engine::AssetBundle& bundle, VirtualItemType type) {
    // A kind that can be loaded needs a line here, since at() throws for a missing key.
    static const std::map<VirtualItemType, std::vector<std::string>> pictures = {
        {VirtualItemType::Dice,
         {"1", "2", "3", "4", "5", "6", "tumble-1", "tumble-2", "tumble-3", "tumble-4", "tumble-5", "tumble-6"}},
        {VirtualItemType::Cups, {"standing", "standing-inside", "tipped", "tipped-inside"}},
        {VirtualItemType::Mascot, {"mascot"}},
        {VirtualItemType::Blessing, {"blessing"}}};
    const std::vector<std::string> known = bundle.names(engine::AssetBundle::Type::Sprite);
    return std::ranges::all_of(pictures.at(type),
                               [&](const std::string& picture) { return std::ranges::count(known, picture) > 0; });
}

/// Once at a time; a roll waits for it for some seconds. One that doesn't come is asked for again when the item is used
/// the next time.
static void LoadBundle(Contexts& contexts, int itemId) {
    VirtualItemsContext& items = contexts.virtualItems();
    const VirtualItemComponent* item = FindVirtualItem(contexts.gameInfo(), itemId);
    // Unknown items, gifts and those already loaded or loading end here, so callers may ask again
    // and again.
    if (!item || item->Category == Categories::Gifts || FindItemBundle(items, itemId) || FindLoading(items, itemId))
        return;
    // Set before the loader is asked, so that a second call in the meantime stops at the check
    // above.
    items.CreateEntity().AddVirtualItemBundleIsLoading(itemId);
    // The loads share this timer, and a new one starts it afresh: a second load after two seconds
    // stretches the wait to five.
    CancelTimer(contexts.timers(), TimerName::WaitBundleLoad);
    StartTimer(contexts.timers(), TimerName::WaitBundleLoad, TimeSpan::FromSeconds(3));
    // The callbacks keep the id and the type by value, as the item pointer may no longer hold when
    // the bundle comes. The cast needs both enums to number the kinds alike.
    const auto onLoaded = [&items, itemId,
                           type = static_cast<VirtualItemType>(item->Category)](const engine::AssetBundlePtr& bundle) {
        if (VirtualItemsEntity* loading = FindLoading(items, itemId)) loading->Destroy();
        // An incomplete bundle gets no entity, so FindItemBundle won't give it out. The log names
        // what follows the slash, "red_dice" for "dice/red_dice"; without a slash npos + 1 is 0
        // and the whole name stays.
        if (!IsWhole(*bundle, type))
            return Log().Error("No {0} in '{1}' prefab", type, bundle->name().substr(bundle->name().find('/') + 1));
        items.CreateEntity().AddVirtualItemAssetBundle(itemId, bundle, type,
                                                       static_cast<float>(engine::Stage::current().clock().time()));
    };
    const auto onFailure = [&items, itemId](std::exception_ptr failure) {
        Log().Warning("Bundle failed to load! Loading error {0}\nBundle with id: {1}", engine::WhatOf(failure), itemId);
        if (VirtualItemsEntity* loading = FindLoading(items, itemId)) loading->Destroy();
    };
    IAssetBundleLoader& loader = *contexts.dI().assetBundleLoader();
    // The manifest must be there first, because the bundle's full name is looked up in it.
    loader
        .WhenManifestLoaded()([&loader, name = BundleNameOf(*item), onLoaded, onFailure](bool) {
            loader.LoadFromBundleName(FindBundleName(loader.ManifestBundlesNames(), name))
                .First()(onLoaded, onFailure)
                .Forget();
        })
        .Forget();
}

static void LoadSound(Contexts& contexts, const VirtualItemComponent& item) {
    VirtualItemsContext& items = contexts.virtualItems();
    const auto sounds = items.GetGroup(VirtualItemsMatcher::VirtualItemSound()).entities();
    const bool isLoaded = std::ranges::any_of(
        sounds, [&](const VirtualItemsEntity& sound) { return sound.virtualItemSound().ItemId == item.Id; });
    if (isLoaded || item.SoundUrl.empty()) return;
    const auto onLoaded = [&items, id = item.Id](const engine::SoundClipPtr& clip) {
        items.CreateEntity().AddVirtualItemSound(id, clip);
    };
    const auto onFailure = [](std::exception_ptr failure) {
        Log().Error("LoadFromUrl error : {0}", engine::WhatOf(failure));
    };
    contexts.dI().soundLoader()->LoadFromUrl(item.SoundUrl, {})(onLoaded, onFailure).Forget();
}

/// What the player has chosen.
static void LoadOwn(Contexts& contexts) {
    // Items may also change outside a match; nothing is loaded then.
    if (!IsIn(contexts.gameFlow(), GameState::Gameplay)) return;
    for (const GameInfoEntity& entity : contexts.gameInfo().GetGroup(GameInfoMatcher::VirtualItem()).entities()) {
        if (!entity.virtualItem().IsInUse) continue;
        LoadBundle(contexts, entity.virtualItem().Id);
        LoadSound(contexts, entity.virtualItem());
    }
}

static void Unload(Contexts& contexts, VirtualItemsEntity& loaded) {
    // The name is read from the entity, so the unloading has to precede Destroy.
    contexts.dI().assetBundleLoader()->UnloadFromBundleName(loaded.virtualItemAssetBundle().Bundle->name());
    loaded.Destroy();
}

/// The oldest go first, but none that the player uses.
static void UnloadOldest(Contexts& contexts) {
    constexpr std::size_t poolSize = 10;
    std::vector<VirtualItemsEntity*> loaded;
    for (VirtualItemsEntity& entity :
         contexts.virtualItems().GetGroup(VirtualItemsMatcher::VirtualItemAssetBundle()).entities())
        loaded.push_back(&entity);
    // The min keeps the unsigned difference from wrapping: 12 loaded give 2, 8 give 0.
    std::size_t tooMany = loaded.size() - std::min(loaded.size(), poolSize);
    std::ranges::stable_sort(
        loaded, {}, [](const VirtualItemsEntity* entity) { return entity->virtualItemAssetBundle().CreationTime; });
    for (VirtualItemsEntity* entity : loaded) {
        if (!tooMany) return;
        const VirtualItemComponent* item =
            FindVirtualItem(contexts.gameInfo(), entity->virtualItemAssetBundle().ItemId);
        // Skipped without lowering the count, so a younger one goes instead. If too many are in
        // use, the pool stays above ten.
        if (item && item->IsInUse) continue;
        Unload(contexts, *entity);
        --tooMany;
    }
}

/// Fetches how the items of a match look and sound, and lets go of them behind it.
void VirtualItemsAssetBundlesFeature(ecs::Feature& bundles, Contexts& contexts) {
    VirtualItemsContext& items = contexts.virtualItems();

    bundles.On("UnloadBundlesWhenQuitGameplaySystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, [&] {
        if (IsIn(contexts.gameFlow(), GameState::Gameplay)) return;
        for (VirtualItemsEntity& entity : items.GetGroup(VirtualItemsMatcher::VirtualItemAssetBundle()).entities())
            Unload(contexts, entity);
        for (VirtualItemsEntity& entity : items.GetGroup(VirtualItemsMatcher::VirtualItemSound()).entities())
            entity.Destroy();
    });
    // Covers the items of both sides, whereas LoadOwn sees only what the player has in use.
    bundles.On("LoadVirtualItemsAssetBundlesOnItemUsedSystem", items, {VirtualItemsMatcher::VirtualItemUsed()},
               [&](const VirtualItemsEntity& used) { LoadBundle(contexts, used.virtualItemUsed().ItemId); });
    // Items can change during a match, and a match can start with its items already known, so both
    // events call LoadOwn.
    bundles.On("LoadVirtualItemsAssetBundlesInGameplaySystem", contexts.gameInfo(), {GameInfoMatcher::VirtualItem()},
               [&] { LoadOwn(contexts); });
    bundles.On("LoadVirtualItemsAssetBundlesOnMatchStartedSystem", contexts.gameplay(), {GameplayMatcher::Match()},
               [&] { LoadOwn(contexts); });
    bundles.On("PoolVirtualItemsAssetBundleSystem", items, {VirtualItemsMatcher::VirtualItemAssetBundle()},
               [&] { UnloadOldest(contexts); });
}

}  // namespace game
