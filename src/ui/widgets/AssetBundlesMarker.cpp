#include "app/IDesignConfigurable.h"
#include "app/ViewBase.h"
#include "engine/scene/Fields.h"

namespace game {

/// Says for which screens its object is made. Of the objects of a group the scene keeps the one that suits best:
///
///     <Object name="Wide"><AssetBundlesMarker usage="WideMobile, WideTablet" group="scenery"/>...</Object>
///     <Object name="Narrow"><AssetBundlesMarker usage="Mobile, Tablet, Web" group="scenery"/>...</Object>
class AssetBundlesMarker final : public engine::Component, public IDesignConfigurable {
public:
    static const engine::ComponentClass type;

    const game::AssetConfiguration& AssetConfiguration() const override { return _configuration; }

    /// Views of different classes or ids are no variants of each other.
    std::string GetDesignGroupUid() const override {
        std::string uid = _configuration.DesignGroupUid;
        const ViewBase* view = object().GetComponent<ViewBase>();
        if (!view || _configuration.ForceToUseDesignGroupUidExplicitly) return uid;
        for (const std::string& part : {view->GetAliasName(), view->GetViewId()})
            if (!part.empty()) uid += (uid.empty() ? "" : "_") + part;
        return uid;
    }

private:
    void usage(AssetConfigurationType usage) { _configuration.UsageTarget = usage; }
    void group(const std::string& group) { _configuration.DesignGroupUid = group; }
    void isExplicit(bool isExplicit) { _configuration.ForceToUseDesignGroupUidExplicitly = isExplicit; }
    void isActive(bool isActive) { _configuration.ActiveInScene = isActive; }

    game::AssetConfiguration _configuration;
};

const engine::ComponentClass AssetBundlesMarker::type =
    engine::Describe<AssetBundlesMarker>("AssetBundlesMarker", {{"usage", &AssetBundlesMarker::usage},
                                                                {"group", &AssetBundlesMarker::group},
                                                                {"explicit", &AssetBundlesMarker::isExplicit},
                                                                {"activates", &AssetBundlesMarker::isActive}});

}  // namespace game
