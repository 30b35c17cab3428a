#pragma once

#include <deque>
#include <functional>
#include <map>

#include "engine/rx/Observable.h"

namespace game {

/// Lets a few jobs run at once; the others wait in line.
class ParallelActionsScheduler {
public:
    /// Browsers run more at once than phones.
    ParallelActionsScheduler();
    explicit ParallelActionsScheduler(int maxQueueSize) : _maxQueueSize(maxQueueSize) {}

    /// Starts the job when there is room for it, which may be at once, whether or not somebody listens. Those who
    /// listen by then hear its one value or its failure.
    template <class T>
    engine::Observable<T> DoRequest(engine::Observable<T> job) {
        const engine::Subject<T> result;
        Schedule([this, job, result](int number) {
            return job(
                [this, number, result](const T& value) {
                    ReleaseOne(number);
                    result.Next(value);
                    result.Complete();
                },
                [this, number, result](std::exception_ptr failure) {
                    ReleaseOne(number);
                    result.Fail(failure);
                });
        });
        return result;
    }

    /// Jobs that run already go on.
    void SetQueueSize(int maxQueueSize);

private:
    using Start = std::function<engine::Subscription(int number)>;

    void Schedule(Start start);
    void ReleaseOne(int number);
    void StartWaiting();

    int _maxQueueSize;
    int _lastNumber = 0;
    std::deque<Start> _waiting;
    std::map<int, engine::Subscription> _running;
};

}  // namespace game
