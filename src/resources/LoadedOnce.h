/*
 * Shares one load among all who ask for the same key, and answers from the cache afterwards. The
 * first call creates an entry in _toLoad and starts the job; later ones add their progress
 * callback and get the same result. When the job ends, the entry is taken out before the waiting
 * ones are told.
 */
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/rx/Observable.h"
#include "resources/LoadNotice.h"

namespace game {

/// Keeps what was loaded. Whoever asks for a thing that is on its way joins the others who wait for it.
template <class T>
class LoadedOnce {
public:
    using Progress = std::function<void(float)>;

    /// Never answers within the call, unless the thing is there. A failure leaves no trace: the next call tries again.
    template <class TStart>
    engine::Observable<T> Load(const std::string& key, const Progress& progress, const TStart& start) {
        if (const auto loaded = _cache.find(key); loaded != _cache.end()) {
            if (progress) progress(1);
            return engine::rx::Just(loaded->second);
        }
        const auto [entry, isNew] = _toLoad.try_emplace(key);
        Loading& loading = entry->second;
        if (progress) loading.progress->push_back(progress);
        // Copied before the job starts, so that the return value doesn't depend on the entry,
        // which End removes.
        const engine::Observable<T> result = loading.result;
        if (isNew) {
            _notices.Next({LoadNotice::Step::Start, key});
            // Shares the list with the entry, so callbacks that join later are told too.
            const auto report = [sinks = loading.progress](float value) {
                for (std::size_t i = 0; i < sinks->size(); ++i) (*sinks)[i](value);
            };
            loading.job = engine::Observable<T>(start(report))
                              .ObserveOnMainThread()(
                                  [this, key](const T& item) {
                                      // Stored first: a listener that asks for the same key when
                                      // told is answered from the cache.
                                      _cache[key] = item;
                                      _notices.Next({LoadNotice::Step::Complete, key});
                                      const engine::Subject<T> done = End(key);
                                      done.Next(item);
                                      done.Complete();
                                  },
                                  [this, key](std::exception_ptr failure) {
                                      _notices.Next({LoadNotice::Step::Error, key});
                                      // The entry is gone before the failure is told, so a
                                      // listener may ask again at once and start a new job.
                                      End(key).Fail(failure);
                                  });
        }
        return result;
    }

    // Forgets only what has arrived. A load on its way goes on and is cached when it ends.
    void Unload(const std::string& key) { _cache.erase(key); }
    void Clear() { _cache.clear(); }

    engine::Observable<LoadNotice> notices() const { return _notices; }

private:
    struct Loading {
        engine::Subject<T> result{};
        std::shared_ptr<std::vector<Progress>> progress = std::make_shared<std::vector<Progress>>();
        engine::Subscription job{};
    };

    // The key must be in _toLoad, as an empty node has no mapped value. Each job calls this once,
    // when it ends.
    engine::Subject<T> End(const std::string& key) { return _toLoad.extract(key).mapped().result; }

    std::map<std::string, T> _cache;
    std::map<std::string, Loading> _toLoad;
    engine::Subject<LoadNotice> _notices;
};

}  // namespace game
