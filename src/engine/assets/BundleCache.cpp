/*
 * Gives a bundle from the kept file if its MD5 matches the announced hash, and otherwise
 * downloads, checks and keeps it. Load only describes the attempt; the work starts anew with each
 * subscription. Either way the bytes go through the same observer into OpenBundle, which builds
 * the AssetBundle on the main thread.
 */
#include "engine/assets/BundleCache.h"

#include <stdexcept>

#include "engine/Log.h"
#include "engine/assets/AssetBundle.h"
#include "engine/net/Http.h"
#include "engine/platform/Codecs.h"
#include "engine/platform/Files.h"

namespace engine {

// The first fault found is the one told: a call that didn't finish, then a status without success,
// then a wrong hash. An empty hash skips the last test.
static void Check(const HttpAnswer& answer, const std::string& url, const std::string& hash) {
    std::string fault;
    if (answer.state != HttpAnswer::State::Finished)
        fault = answer.error;
    else if (!answer.isSuccess())
        fault = std::to_string(answer.status) + ' ' + answer.message;
    else if (!hash.empty() && Md5(answer.body) != hash)
        fault = "It is not the one that was announced.";
    if (!fault.empty()) throw std::runtime_error("Can't load the bundle " + url + ". " + fault);
}

/// What can't be kept is downloaded again the next time.
static void Keep(const std::string& path, const std::string& file) {
    try {
        WriteFile(path, file);
    } catch (const std::exception& exception) {
        LogWarning(std::string("Can't keep a bundle: ") + exception.what());
    }
}

Observable<AssetBundlePtr> OpenBundle(const std::string& name, const Observable<FilePtr>& file) {
    return file.ObserveOnMainThread().Map(
        [name](const FilePtr& bytes) -> AssetBundlePtr { return std::make_shared<AssetBundle>(name, *bytes); });
}

Observable<AssetBundlePtr> BundleCache::Load(const std::string& name, const std::string& url, const std::string& hash,
                                             std::function<void(float)> progress,
                                             std::function<void()> downloading) const {
    // The file is named after the bundle and not its hash, so a new version overwrites the old
    // one.
    const std::string path = _folder + '/' + Md5(name);
    const Observable<FilePtr> attempt([=](const Observer<FilePtr>& observer) {
        const auto give = [observer](std::string file) {
            observer.next(std::make_shared<const std::string>(std::move(file)));
            observer.completed();
        };
        // The kept file is hashed again on each attempt, so one that is outdated or was cut short
        // is downloaded instead.
        if (auto kept = hash.empty() ? std::nullopt : ReadFile(path); kept && Md5(*kept) == hash) {
            if (progress) progress(1);
            give(std::move(*kept));
            return Subscription();
        }
        if (downloading) downloading();
        const auto answered = [=](const HttpAnswer& answer) {
            try {
                Check(answer, url, hash);
            } catch (...) {
                return observer.failed(std::current_exception());
            }
            // This comes after the check, so a refused answer never replaces a kept file. A
            // failure to write is only logged, and the bundle is given all the same.
            Keep(path, answer.body);
            give(answer.body);
        };
        const auto call = std::make_shared<HttpCall>(HttpRequest{url}, answered, progress);
        // The function does nothing but own the call, which ties the call's life to the
        // subscription.
        return Subscription([call] {});
    });
    return OpenBundle(name, attempt);
}

}  // namespace engine
