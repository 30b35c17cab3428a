#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "engine/rx/Subscription.h"

namespace engine::rx {

/// A value on its way, whatever its type: Observable<T> puts it in and takes it out.
using Value = std::shared_ptr<const void>;

/// One who listens to a stream. A failure or completion is the last thing it hears; after End it hears nothing.
class Listener : public std::enable_shared_from_this<Listener> {
public:
    /// Hears nothing any more once the one that it feeds has ended.
    explicit Listener(std::shared_ptr<const Listener> fed = nullptr) : _fed(std::move(fed)) {}

    std::function<void(const Value&)> onNext;
    std::function<void(std::exception_ptr)> onFailed;
    std::function<void()> onCompleted;

    /// An exception that leaves onNext is a failure.
    void Next(const Value& value);
    void Fail(std::exception_ptr exception);
    void Complete();
    void End();
    bool isEnded() const { return _isEnded || (_fed && _fed->isEnded()); }
    /// What it listens to ends with it.
    void Hold(Subscription source);

private:
    std::shared_ptr<const Listener> _fed;
    bool _isEnded = false;
    Subscriptions _sources;
};

/// A source keeps those who listen alive, never the other way round.
using Out = std::shared_ptr<Listener>;

/// A stream whose values have lost their type, so that operators are compiled once and not for every type.
class Stream {
public:
    using Subscribe = std::function<Subscription(const Out&)>;
    using Next = std::function<void(const Value&)>;
    using Failed = std::function<void(std::exception_ptr)>;
    using Completed = std::function<void()>;

    Stream() = default;
    explicit Stream(Subscribe subscribe) : _subscribe(std::move(subscribe)) {}

    Subscription Observe(Next next, Failed failed, Completed completed) const;
    /// Hands on to another listener what isn't handled here, and ends with it.
    void Feed(const Out& out, Next next = {}, Failed failed = {}, Completed completed = {}) const;

    Stream Map(std::function<Value(const Value&)> change) const;
    Stream Filter(std::function<bool(const Value&)> condition) const;
    Stream Merge(const Stream& other) const;
    Stream StartWith(Value value) const;
    Stream First() const;
    Stream Retry(int attempts, double delay, Failed failed) const;
    Stream Timeout(double seconds) const;
    Stream SwallowError() const;
    Stream OnMainThread() const;

private:
    Subscription Start(const Out& listener, Next next, Failed failed, Completed completed) const;

    Subscribe _subscribe;
};

using Values = std::vector<Value>;

/// The first values of all together, then the second ones and so on.
Stream Zip(std::vector<Stream> streams, std::function<Value(const Values&)> join);
/// The newest values of all whenever one of them changes, from when all have one.
Stream Combine(std::vector<Stream> streams, std::function<Value(const Values&)> join);

/// Tells everybody who listens what it is told.
class Hub {
public:
    /// So many of the last values are told to a newcomer first.
    explicit Hub(std::size_t memory);

    void Next(Value value) const;
    void Fail(std::exception_ptr exception) const;
    void Complete() const;
    Stream stream() const;

private:
    struct State;
    std::shared_ptr<State> _state;
};

}  // namespace engine::rx
