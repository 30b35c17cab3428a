/*
 * Loads things of type T by address, each download being turned into a T by a plain function. A
 * request first asks the optional finder, then _loaded, which is given a way to start the download
 * through the shared Downloads. Unloading, clearing and notices are passed on to _loaded, so
 * things from the finder have no part in them.
 */
#pragma once

#include "resources/Downloads.h"
#include "resources/IResourceLoader.h"
#include "resources/LoadedOnce.h"

namespace game {

template <class T>
class ResourceLoader final : public IResourceLoader<T> {
public:
    using typename IResourceLoader<T>::Progress;
    /// Makes the thing of a file's content; throws when it is damaged.
    using Convert = T (*)(const std::string& url, const std::string& file);

    /// What needn't be downloaded, or null.
    using Find = T (*)(const std::string& url);

    ResourceLoader(Downloads& downloads, Convert convert, Find find = nullptr)
        : _downloads(downloads), _convert(convert), _find(find) {}

    // The short form asks for 3 retries with no delay and no error callback.
    engine::Observable<T> LoadFromUrl(const std::string& url, Progress progress) override {
        return LoadFromUrl(url, {}, 3, {}, std::move(progress));
    }
    engine::Observable<T> LoadFromUrl(const std::string& url, std::function<void(std::exception_ptr)> onRetryError,
                                      int retryCount, TimeSpan delay, Progress progress) override {
        // Only types that can be tested as a bool, such as shared pointers, can say "not found".
        // For vectors and maps this part isn't compiled, and a finder would go unused.
        if constexpr (std::is_constructible_v<bool, T>) {
            const T known = _find ? _find(url) : T();
            if (known && progress) progress(1);
            if (known) return engine::rx::Just(known);
        }
        return _loaded.Load(url, progress, [&](const Progress& report) {
            // Copies the address and the function pointer, so the conversion doesn't depend on
            // this call's variables.
            const auto convert = [url, convert = _convert](const std::string& file) { return convert(url, file); };
            return _downloads.Load(url, convert, std::move(onRetryError), retryCount, delay, report);
        });
    }
    void UnloadFromUrl(const std::string& url) override { _loaded.Unload(url); }
    void ClearAll() override { _loaded.Clear(); }
    engine::Observable<LoadNotice> notices() const override { return _loaded.notices(); }

private:
    // Not owned; it must outlive the loader.
    Downloads& _downloads;
    const Convert _convert;
    const Find _find;
    LoadedOnce<T> _loaded;
};

}  // namespace game
