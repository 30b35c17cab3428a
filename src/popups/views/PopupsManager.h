#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/AssetConfigurationType.h"
#include "engine/assets/Assets.h"
#include "engine/rx/Subscription.h"
#include "engine/scene/Component.h"
#include "popups/PopupAlias.h"
#include "popups/PopupLayer.h"
#include "ui/IAbstractCleanupPopupListener.h"
#include "ui/IAbstractListener.h"
#include "ui/IAbstractPopupListener.h"
#include "ui/IEventInjectable.h"

namespace game {

struct LoadPopupRequestComponent;
struct UnloadPopupRequestComponent;

/// Keeps the views of all popups, each on its layer: those that must be there from the start, and those that come in
/// bundles when they are asked for. The view of PopupAlias::Store is assets/views/popups/Store.xml.
class PopupsManager final : public engine::Component,
                            public IEventInjectable,
                            public IAbstractListener<LoadPopupRequestComponent>,
                            public IAbstractListener<UnloadPopupRequestComponent>,
                            public IAbstractPopupListener,
                            public IAbstractCleanupPopupListener {
public:
    static const engine::ComponentClass type;

    void Inject(EventHandlersContext& eventHandlers) override;

    void Updated(const LoadPopupRequestComponent& request) override;
    void Updated(const UnloadPopupRequestComponent& request) override;
    /// One that was asked for on another layer goes there, and home again when it has closed.
    void Updated(const PopupRequestComponent& request, PopupEntity& popup) override;
    void Updated(const UiPopupPlayAnimationComponent& animation) override;

    /// The one made for the screen, or the nearest to it; empty when none will do.
    static std::string GetBundleNameForPlatform(AssetConfigurationType design, const std::vector<std::string>& names);

private:
    struct Loaded {
        std::string bundleName;
        std::vector<engine::Ref<engine::SceneObject>> views{};
    };

    void CreateLayers();
    void SwitchLayerForPopup(PopupAlias alias, PopupLayer layer);
    void LoadPopups(PopupAlias alias);
    void AddViews(PopupAlias alias, const engine::AssetBundle& bundle);
    void FailToLoad(PopupAlias alias, const std::string& bundleName);
    engine::Routine UnloadPopups(PopupAlias alias, Loaded loaded);
    void RemoveUnloadPopupRequestEntity(PopupAlias alias);

    std::vector<PopupAlias> _scenePopups;
    std::map<PopupLayer, engine::SceneObject*> _popupLayers;
    /// Without views while they are on their way.
    std::map<PopupAlias, Loaded> _alreadyLoaded;
    engine::Subscriptions _loading;
};

}  // namespace game
