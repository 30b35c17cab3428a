#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "engine/rx/Subscription.h"

namespace engine {

/// Who listens to a stream. A failure or completion is the last thing told.
template <class T>
struct Observer {
    std::function<void(const T&)> next;
    std::function<void(std::exception_ptr)> failed;
    std::function<void()> completed;
};

/// A stream of values over time. Everything runs on the main thread.
template <class T>
class Observable {
public:
    using Subscribe = std::function<Subscription(Observer<T>)>;

    Observable() = default;
    explicit Observable(Subscribe subscribe) : _subscribe(std::move(subscribe)) {}

    /// A failure that nobody handles is logged.
    Subscription operator()(std::function<void(const T&)> next, std::function<void(std::exception_ptr)> failed = {},
                            std::function<void()> completed = {}) const;
    Subscription Observe(Observer<T> observer) const { return _subscribe(std::move(observer)); }

private:
    Subscribe _subscribe;
};

template <class T>
class Subject;

}  // namespace engine
