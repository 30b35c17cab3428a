#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/rx/Observable.h"
#include "resources/LoadNotice.h"

namespace game {

/// Loads bundles of pictures, sounds and views by their names, each only once.
class IAssetBundleLoader {
public:
    virtual ~IAssetBundleLoader() = default;

    /// Tells true when the names of all bundles are known, or at once if they are. Those that come with the game are
    /// known from the beginning.
    virtual engine::Observable<bool> WhenManifestLoaded() const = 0;
    virtual const std::vector<std::string>& ManifestBundlesNames() const = 0;

    /// One bundle, or the failure of the last attempt. The download goes on when nobody listens any more.
    virtual engine::Observable<engine::AssetBundlePtr> LoadFromBundleName(
        const std::string& bundleName, const std::function<void(float)>& progress = {}) = 0;
    virtual void UnloadFromBundleName(const std::string& bundleName) = 0;

    virtual engine::Observable<LoadNotice> notices() const { return {}; }
};

}  // namespace game
