#pragma once

#include <map>

#include "app/AssetConfigurationType.h"
#include "app/DataGroup.h"
#include "contexts/Cleanup.h"
#include "contexts/Popup.h"
#include "engine/assets/Assets.h"

namespace game {

/// Keeps the views of all popups, each on its layer: those that must be there from the start, and those that come in
/// bundles when they are asked for. The view of EconomyPopup::Store is assets/views/popups/Store.xml.
class PopupsManager final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<PopupEntity, LoadPopupRequestComponent> LoadRequest{*this, &PopupsManager::UpdatedLoadRequest};
    DataGroup<PopupEntity, UnloadPopupRequestComponent> UnloadRequest{*this, &PopupsManager::UpdatedUnloadRequest};
    DataGroup<PopupEntity, PopupRequestComponent, PopupShowingComponent, PopupOverrideLayerComponent> Overridden{
        *this, &PopupsManager::UpdatedOverridden};
    DataGroup<CleanupEntity, UiPopupPlayAnimationComponent> Closed{*this, &PopupsManager::UpdatedClosed};

    /// The one made for the screen, or the nearest to it; empty when none will do.
    static std::string GetBundleNameForPlatform(AssetConfigurationType design, const std::vector<std::string>& names);

private:
    struct Loaded {
        std::string bundleName;
        std::vector<engine::Ref<engine::SceneObject>> views{};
    };

    void ViewAwake() override;
    void CreateLayers();

    /// One that was asked for on another layer goes there, and home again when it has closed.
    void UpdatedOverridden();
    void UpdatedClosed();
    void SwitchLayerForPopup(PopupAlias alias, PopupLayer layer);

    void UpdatedLoadRequest();
    void AddViews(PopupAlias alias, const engine::AssetBundle& bundle);
    void FailToLoad(PopupAlias alias, const std::string& bundleName);
    void UpdatedUnloadRequest();
    engine::Routine UnloadPopups(PopupAlias alias, Loaded loaded);
    void RemoveUnloadPopupRequestEntity(PopupAlias alias);

    std::vector<PopupAlias> _scenePopups;
    std::map<PopupLayer, engine::SceneObject*> _popupLayers;
    /// Without views while they are on their way.
    std::map<PopupAlias, Loaded> _alreadyLoaded;
    engine::Subscriptions _loading;
};

}  // namespace game
