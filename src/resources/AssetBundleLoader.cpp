/*
 * Loads asset bundles by name, from the game's own files or through a cache from the server. The
 * constructor first reads the packed list, if there is one, then asks the server for the current
 * one. Once that arrives, the bundles that others depend on are loaded, and when the last of them
 * has ended, well or badly, the loader reports that it is ready. Later requests go through
 * _loaded, which gets a function that picks the source.
 */
#include "resources/AssetBundleLoader.h"

#include <algorithm>
#include <limits>
#include <random>

#include "app/BuildSettings.h"
#include "engine/assets/AssetBundle.h"
#include "engine/scene/ViewNode.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

using engine::AssetBundlePtr;

static const Logger logger(typeid(AssetBundleLoader));

constexpr double RetryDelay = 3;
constexpr int Attempts = 16;
/// Later ones ask for an address that no cache on the way has an answer for, and take what is newer than the list.
constexpr int PlainAttempts = 4;

static std::string PackedPath(const std::string& bundleName) { return "bundles/" + bundleName; }

// The file is read when somebody subscribes, not when this is called. A missing file is thrown and
// caught on the spot, so it reaches the subscriber as a failure like any failed download.
static engine::Observable<AssetBundlePtr> OpenPacked(const std::string& bundleName) {
    const engine::Observable<engine::FilePtr> reading([bundleName](const engine::Observer<engine::FilePtr>& observer) {
        try {
            auto file = engine::ReadAssetText(PackedPath(bundleName));
            if (!file) throw std::runtime_error("The game has no bundle " + bundleName);
            observer.next(std::make_shared<const std::string>(std::move(*file)));
            observer.completed();
        } catch (...) {
            observer.failed(std::current_exception());
        }
        return engine::Subscription();
    });
    return engine::OpenBundle(bundleName, reading);
}

AssetBundleLoader::AssetBundleLoader(const Downloads& downloads, std::string rootUrl, std::string cacheFolder)
    : _downloads(downloads), _rootUrl(std::move(rootUrl)), _cache(std::move(cacheFolder)) {
    const std::string manifest = ToText(BuildSettings::CurrentPlatform());
    // What comes with the game is there whatever the servers do.
    if (const auto packed = engine::ReadAssetText(PackedPath(manifest))) {
        Add(ReadBundleList(engine::AssetBundle(manifest, *packed)));
        // Copied before the server's list is added to the same names, so that it holds just the
        // bundles that come with the game.
        _packed = {_assetBundleNamesList.begin(), _assetBundleNamesList.end()};
    }
    // Without the list most boards can't be played, so it is asked for until it comes.
    _loading += Download(manifest, "", {}, std::numeric_limits<int>::max())(
        [this](const AssetBundlePtr& bundle) { ReadManifest(*bundle); });
}

AssetBundleLoader::~AssetBundleLoader() = default;

engine::Observable<AssetBundlePtr> AssetBundleLoader::Download(const std::string& bundleName, const std::string& hash,
                                                               const std::function<void(float)>& progress,
                                                               int attempts) const {
    // Both live in shared pointers because the functions below copy what they capture, yet have to
    // see one count and one flag across all retries.
    const auto attempt = std::make_shared<int>(0);
    const auto isDownload = std::make_shared<bool>(false);
    // Handed to the cache to call. The flag lets Start out once, however many attempts follow.
    const auto downloading = [=, this] {
        if (!std::exchange(*isDownload, true)) _notices.Next({LoadNotice::Step::Start, bundleName});
    };
    const engine::Observable<AssetBundlePtr> download([=, this](const engine::Observer<AssetBundlePtr>& observer) {
        static std::minstd_rand random;
        // The count is passed before it is raised, so the first attempt is number 0 and keeps the
        // main address, and later ones may go to the second domain.
        std::string url = _downloads.AddressFor(*attempt, _rootUrl + '/' + bundleName);
        // Attempts 1 to 4 send the hash and the plain address. From the fifth on, the address gets
        // a number from 0 to 99 and the hash is left empty.
        const bool isPlain = ++*attempt <= PlainAttempts;
        if (!isPlain) url += "?rnd=" + std::to_string(random() % 100);
        return _cache.Load(bundleName, url, isPlain ? hash : "", progress, downloading)(
            [observer](const AssetBundlePtr& bundle) { observer.next(bundle); },
            [observer](std::exception_ptr failure) { observer.failed(failure); }, [observer] { observer.completed(); });
    });
    const auto failed = [=, this](std::exception_ptr failure) {
        logger.Warning("Error during downloading bundle: {0}", engine::WhatOf(failure));
        // The attempt was already counted when it fails. Of 16 attempts, the first fifteen
        // failures are just logged, and the sixteenth also sends Error.
        if (*attempt == attempts) _notices.Next({LoadNotice::Step::Error, bundleName});
    };
    return download.Retry(attempts, RetryDelay, failed).Map([=, this](const AssetBundlePtr& bundle) {
        // A bundle that came without a download sent no Start, so it gets no Complete either.
        if (*isDownload) _notices.Next({LoadNotice::Step::Complete, bundleName});
        return bundle;
    });
}

// Names aren't checked for duplicates: a bundle that is in both the packed and the downloaded list
// is entered twice, and a search finds the packed entry first.
void AssetBundleLoader::Add(const std::vector<engine::BundleInfo>& bundles) {
    for (const engine::BundleInfo& info : bundles) {
        _availableAssetBundleInfos.push_back(info);
        _assetBundleNamesList.push_back(info.name);
    }
}

void AssetBundleLoader::ReadManifest(const engine::AssetBundle& manifest) {
    Add(ReadBundleList(manifest));
    // A set, because several bundles may need the same one, and each must be counted and loaded
    // once. It covers the packed list too.
    std::set<std::string> dependencies;
    for (const engine::BundleInfo& info : _availableAssetBundleInfos)
        dependencies.insert(info.dependencies.begin(), info.dependencies.end());
    // With nothing to wait for, the countdown below would never run, and the loader would never be
    // ready.
    if (dependencies.empty()) return _isReady.value(true);

    // One that fails keeps only those from working that need it.
    const auto ended = [this, left = std::make_shared<std::size_t>(dependencies.size())] {
        // Runs once for each dependency, on completion or on failure. The count is complete before
        // the first load begins, so one that ends at once can't bring it to zero early.
        if (--*left == 0) _isReady.value(true);
    };
    for (const std::string& name : dependencies)
        _loading +=
            LoadFromBundleName(name, {})([](const AssetBundlePtr&) {}, [ended](std::exception_ptr) { ended(); }, ended);
}

engine::Observable<bool> AssetBundleLoader::WhenManifestLoaded() const {
    // The property starts as false; that value is passed over, and the first true ends the wait.
    return _isReady.observable().First([](bool isReady) { return isReady; });
}

engine::Observable<AssetBundlePtr> AssetBundleLoader::LoadFromBundleName(const std::string& bundleName,
                                                                         const std::function<void(float)>& progress) {
    return _loaded.Load(bundleName, progress, [&](const std::function<void(float)>& report) {
        const auto info = std::ranges::find(_availableAssetBundleInfos, bundleName, &engine::BundleInfo::name);
        const bool isListed = info != _availableAssetBundleInfos.end();
        // An unlisted bundle is still tried, with an empty hash. Before the server's list has
        // come, this holds for all bundles but the packed ones.
        if (!isListed)
            logger.Error("Trying download AssetBundle: '{0}', but it is missing in all manifests!", bundleName);
        if (_packed.contains(bundleName)) return OpenPacked(bundleName);
        return Download(bundleName, isListed ? info->hash : "", report, Attempts);
    });
}

void AssetBundleLoader::UnloadFromBundleName(const std::string& bundleName) { _loaded.Unload(bundleName); }

}  // namespace game
