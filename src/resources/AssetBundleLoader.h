#pragma once

#include <set>

#include "engine/assets/BundleCache.h"
#include "resources/Downloads.h"
#include "resources/IAssetBundleLoader.h"
#include "resources/LoadedOnce.h"

namespace engine {
struct BundleInfo;
}

namespace game {

class AssetBundleLoader final : public IAssetBundleLoader {
public:
    /// Begins with the list of all bundles. The root is the address of the platform's folder.
    AssetBundleLoader(const Downloads& downloads, std::string rootUrl, std::string cacheFolder);
    ~AssetBundleLoader() override;

    engine::Observable<bool> WhenManifestLoaded() const override;
    const std::vector<std::string>& ManifestBundlesNames() const override { return _assetBundleNamesList; }
    engine::Observable<engine::AssetBundlePtr> LoadFromBundleName(const std::string& bundleName,
                                                                  const std::function<void(float)>& progress) override;
    void UnloadFromBundleName(const std::string& bundleName) override;
    engine::Observable<LoadNotice> notices() const override { return _notices; }

private:
    engine::Observable<engine::AssetBundlePtr> Download(const std::string& bundleName, const std::string& hash,
                                                        const std::function<void(float)>& progress, int attempts) const;
    void Add(const std::vector<engine::BundleInfo>& bundles);
    void ReadManifest(const engine::AssetBundle& manifest);

    const Downloads& _downloads;
    const std::string _rootUrl;
    const engine::BundleCache _cache;
    std::vector<engine::BundleInfo> _availableAssetBundleInfos;
    std::vector<std::string> _assetBundleNamesList;
    /// They come with the game, and are never downloaded.
    std::set<std::string> _packed;
    engine::ReactiveProperty<bool> _isReady{false};
    LoadedOnce<engine::AssetBundlePtr> _loaded;
    /// Of downloads: what is kept on the device isn't loaded again.
    engine::Subject<LoadNotice> _notices;
    engine::Subscriptions _loading;
};

}  // namespace game
