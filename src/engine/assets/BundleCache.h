#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/assets/Assets.h"
#include "engine/rx/Observable.h"

namespace engine {

using FilePtr = std::shared_ptr<const std::string>;

/// A bundle is taken apart in the frame after its file was read, since both take their time.
Observable<AssetBundlePtr> OpenBundle(const std::string& name, const Observable<FilePtr>& file);

/// Downloads bundles and keeps them on the device: one whose hash hasn't changed isn't downloaded again.
class BundleCache {
public:
    explicit BundleCache(std::string folder) : _folder(std::move(folder)) {}

    /// Each subscription is an attempt: one bundle, or a failure that names the address. Progress is told from 0 to 1.
    /// Without a hash the bundle is always downloaded. Whoever wants hears of each download that begins.
    Observable<AssetBundlePtr> Load(const std::string& name, const std::string& url, const std::string& hash,
                                    std::function<void(float)> progress = {},
                                    std::function<void()> downloading = {}) const;

private:
    std::string _folder;
};

}  // namespace engine
