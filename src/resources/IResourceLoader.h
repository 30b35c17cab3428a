/*
 * Interface for getting a thing by its address as an observable, with or without retries, and for
 * letting go of one thing or of all.
 */
#pragma once

#include <exception>
#include <functional>
#include <string>

#include "engine/rx/Observable.h"
#include "resources/LoadNotice.h"
#include "util/TimeSpan.h"

namespace game {

/// Loads things of one kind by their address, each only once. Progress goes from 0 to 1.
template <class T>
class IResourceLoader {
public:
    using Progress = std::function<void(float)>;

    virtual ~IResourceLoader() = default;

    virtual engine::Observable<T> LoadFromUrl(const std::string& url, Progress progress) = 0;
    virtual engine::Observable<T> LoadFromUrl(const std::string& url,
                                              std::function<void(std::exception_ptr)> onRetryError, int retryCount,
                                              TimeSpan delay, Progress progress) = 0;
    virtual void UnloadFromUrl(const std::string& url) = 0;
    virtual void ClearAll() = 0;

    // Not pure, unlike the loading methods: a loader that has no notices to give can leave it as
    // it is.
    virtual engine::Observable<LoadNotice> notices() const { return {}; }
};

}  // namespace game
