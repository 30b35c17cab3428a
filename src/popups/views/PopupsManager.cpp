/*
 * Keeps a canvas for each popup layer and puts the popups' views under them, some at the start and
 * others from asset bundles on request. The layers have to be made before the first view is
 * loaded, since each view goes under the default layer of its alias. _alreadyLoaded ties loading
 * and unloading together: an entry appears before its bundle is fetched, gets its views when the
 * bundle arrives, and goes on failure or unloading. Override requests and closings only move a
 * view from one layer to another.
 */
#include "popups/views/PopupsManager.h"

#include <cctype>

#include "app/DesignPlatformManager.h"
#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "engine/Log.h"
#include "engine/assets/AssetBundle.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Guarded.h"
#include "engine/scene/Routine.h"
#include "engine/scene/View.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "popups/LoadedPopups.h"
#include "popups/PopupRequests.h"
#include "popups/PopupTable.h"
#include "popups/views/PopupView.h"
#include "resources/IAssetBundleLoader.h"
#include "util/Logger.h"

namespace game {

const engine::ComponentClass PopupsManager::type = engine::Describe<PopupsManager>(
    "PopupsManager", {{"popups", &PopupsManager::_scenePopups}}, {}, &ReactiveViewBase::type);

static const Logger logger(typeid(PopupsManager));

static PopupLayer DefaultLayerOf(PopupAlias alias) { return GetDefaultPopupOrderInfo(alias).PopupLayer; }

void PopupsManager::ViewAwake() {
    CreateLayers();
    // A damaged one costs nobody the others.
    for (const PopupAlias alias : _scenePopups)
        engine::Guarded(*this, "LoadView", [&] {
            AddPopupViews(C(),
                          engine::LoadView("popups/" + ToText(alias), _popupLayers.at(DefaultLayerOf(alias)), false));
        });
}

void PopupsManager::CreateLayers() {
    std::vector<std::string> names;
    for (const PopupLayer layer : ValuesOf<PopupLayer>()) {
        engine::SceneObject& place = engine::SceneObject::Create(names.emplace_back(ToText(layer)), &object());
        // Anchors in opposite corners and no extra size stretch the layer over its whole parent.
        place.transform().anchors({0, 0}, {1, 1});
        place.transform().sizeDelta({0, 0});
        auto& canvas = place.AddComponent<engine::Canvas>();
        canvas.overridesSorting(true);
        // The canvas refers to its sorting layer by name, so this has to be the same text that
        // goes into the list for SortingLayers below.
        canvas.sortingLayer(place.name());
        _popupLayers[layer] = &place;
    }
    // The names are handed over in the order of PopupLayer's values, so reordering that enum
    // reorders this list too.
    engine::Canvas::SortingLayers(names);
}

void PopupsManager::UpdatedOverridden() {
    // A request to hide moves nothing: the view stays on its override layer while it closes, and
    // UpdatedClosed takes it home.
    if (Overridden->Show) SwitchLayerForPopup(Overridden->Alias, Overridden.Get<PopupOverrideLayerComponent>().Layer);
}

void PopupsManager::UpdatedClosed() {
    const PopupLayer layer = DefaultLayerOf(Closed->Alias);
    // A popup that closed on its default layer is already at home and needs no new parent.
    if (layer != Closed->Layer) SwitchLayerForPopup(Closed->Alias, layer);
}

void PopupsManager::SwitchLayerForPopup(PopupAlias alias, PopupLayer layer) {
    for (PopupView* view : object().GetComponentsInChildren<PopupView>(true))
        if (view->GetPopupAlias() == alias) return view->object().parent(_popupLayers.at(layer));
}

// Store gives "popups/store_". The underscore at the end keeps an alias from matching the bundles
// of a longer one that begins with the same letters.
static std::string BundlePattern(PopupAlias alias) {
    std::string name = ToText(alias);
    // The letter is taken as unsigned char because tolower is undefined for negative values other
    // than EOF.
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return "popups/" + name + "_";
}

/// They come with the game, so that nothing keeps the player waiting.
void PopupsManager::UpdatedLoadRequest() {
    const PopupAlias alias = LoadRequest->TargetPopup;
    // The entry is made before the loading starts, so emplace fails for a popup that is loaded and
    // also for one still on its way, and the repeated request is dropped. FailToLoad and unloading
    // erase the entry, which opens the way for a new try.
    if (!_alreadyLoaded.emplace(alias, Loaded()).second) return;
    IAssetBundleLoader& loader = *C().dI().assetBundleLoader();
    std::vector<std::string> names;
    std::ranges::copy_if(loader.ManifestBundlesNames(), std::back_inserter(names),
                         [&](const std::string& name) { return name.find(BundlePattern(alias)) != name.npos; });
    const std::string name = GetBundleNameForPlatform(DesignPlatformManager::CurrentPlatformDesign(), names);
    if (name.empty()) {
        engine::LogError(Format("There is no assets/views/popups/{0}.xml with a view class", alias));
        return FailToLoad(alias, BundlePattern(alias));
    }
    // Kept for UnloadPopups, which gives the bundle back by this name.
    _alreadyLoaded[alias].bundleName = name;
    // The callbacks hold alias and name by value, as they may run after this method has returned.
    _loading += loader.LoadFromBundleName(name).First()(
        [this, alias](const engine::AssetBundlePtr& bundle) { AddViews(alias, *bundle); },
        [this, alias, name](std::exception_ptr) { FailToLoad(alias, name); });
}

std::string PopupsManager::GetBundleNameForPlatform(AssetConfigurationType design,
                                                    const std::vector<std::string>& names) {
    using enum AssetConfigurationType;
    // The rows are tried from top to bottom, and a row counts only if the design has all of its
    // bits. Tablet stands here twice: a tablet with nothing but "popups/store_mobile" finds no
    // "_tablet" and gets the mobile bundle from the last row. The leading underscore matters,
    // since "_web" must not match "_wideweb".
    const std::pair<AssetConfigurationType, std::string_view> endings[] = {
        {WideWeb, "_wideweb"}, {WideMobile, "_widemobile"}, {WideTablet, "_widetablet"},
        {Mobile, "_mobile"},   {Tablet, "_tablet"},         {Web, "_web"},
        {Tablet, "_mobile"}};
    for (const auto& [screen, ending] : endings)
        if ((design & screen) == screen)
            for (const std::string& name : names)
                if (name.find(ending) != name.npos) return name;
    return "";
}

void PopupsManager::AddViews(PopupAlias alias, const engine::AssetBundle& bundle) {
    logger.Debug("Loaded bundle '{0}' for popup '{1}'", bundle.name(), alias);
    // A popup gets all the views of its bundle or none: if one of them throws, FailToLoad also
    // takes away those that were added before it.
    try {
        for (const std::string& name : bundle.names(engine::AssetBundle::Type::View)) {
            engine::SceneObject& view = bundle.LoadView(name, _popupLayers.at(DefaultLayerOf(alias)), false);
            // Noted before the steps that follow, so that FailToLoad finds this view and destroys
            // it if one of them throws.
            _alreadyLoaded[alias].views.emplace_back(view);
            engine::Image::PrepareAll(view);
            AddPopupViews(C(), view);
        }
    } catch (const std::exception& exception) {
        logger.Warning("Exception happened during getting data from BundleName: {0}, AssetBundle.Name: {1}; Error: {2}",
                       _alreadyLoaded[alias].bundleName, bundle.name(), exception.what());
        FailToLoad(alias, bundle.name());
    }
}

/// Whoever waits for it is told, and the next request tries again.
void PopupsManager::FailToLoad(PopupAlias alias, const std::string& bundleName) {
    const std::string message = Format("Load bundle '{0}' error for popup '{1}'", bundleName, alias);
    logger.Warning("{0}", message);
    RemovePopupViews(C(), alias);
    for (const auto& view : _alreadyLoaded[alias].views) view->Destroy();
    _alreadyLoaded.erase(alias);
    C().gameResources().CreateEntity().AddLoadAssetError(LoadableAssetType::AssetBundle, ToText(alias), message);
}

void PopupsManager::UpdatedUnloadRequest() {
    const PopupAlias alias = UnloadRequest->TargetPopup;
    const auto loaded = _alreadyLoaded.find(alias);
    // One on its way will stay, and so will one that is wanted again.
    if (loaded == _alreadyLoaded.end() || loaded->second.views.empty() || IsShowingNowOrPending(C().popup(), alias))
        return RemoveUnloadPopupRequestEntity(alias);
    // The views leave the popup's records at once, though they may stay on the screen a little
    // longer, so that a new request isn't answered with views about to be destroyed.
    RemovePopupViews(C(), alias);
    // The routine owns the record from here on, because the map entry is erased while it may still
    // be waiting.
    StartRoutine(UnloadPopups(alias, std::move(loaded->second)));
    _alreadyLoaded.erase(loaded);
}

/// When they have gone from the screen. If the popup is asked for before that, it gets new ones.
engine::Routine PopupsManager::UnloadPopups(PopupAlias alias, Loaded loaded) {
    // A view that has been destroyed in the meantime counts as gone, so it can't hold up the wait.
    const auto isOnScreen = [](const auto& view) { return view && view->activeInHierarchy(); };
    while (std::ranges::any_of(loaded.views, isOnScreen)) co_await engine::NextFrame();
    for (const auto& view : loaded.views)
        if (view) view->Destroy();
    // If the popup was asked for again while the old views were leaving, its bundle stays, since
    // the new views come from it.
    if (!_alreadyLoaded.contains(alias)) C().dI().assetBundleLoader()->UnloadFromBundleName(loaded.bundleName);
    RemoveUnloadPopupRequestEntity(alias);
}

void PopupsManager::RemoveUnloadPopupRequestEntity(PopupAlias alias) {
    // Returns right after destroying the request, so the loop doesn't go on over a group that has
    // just changed.
    for (PopupEntity& request : C().popup().GetGroup(PopupMatcher::UnloadPopupRequest()).entities())
        if (request.unloadPopupRequest().TargetPopup == alias) return request.Destroy();
}

}  // namespace game
