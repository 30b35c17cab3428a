#pragma once

#include <optional>
#include <stdexcept>
#include <tuple>

#include "engine/rx/Stream.h"

namespace engine {

/// For streams that only say when.
struct Unit {};

struct TimeoutError : std::runtime_error {
    TimeoutError() : std::runtime_error("The operation has timed out.") {}
};

/// What a source tells its listener. A failure or completion is the last thing told.
template <class T>
class Observer {
public:
    explicit Observer(rx::Out out) : _out(std::move(out)) {}

    void next(T value) const { _out->Next(std::make_shared<const T>(std::move(value))); }
    void failed(std::exception_ptr exception) const { _out->Fail(std::move(exception)); }
    void completed() const { _out->Complete(); }

private:
    rx::Out _out;
};

/// Logs it as an exception.
void LogFailure(std::exception_ptr exception);
/// What it says.
std::string WhatOf(std::exception_ptr exception);

/// A stream of values over time. Everything runs on the main thread, delays in game time.
template <class T>
class Observable {
public:
    /// Hears nothing, ever.
    Observable() = default;
    explicit Observable(rx::Stream stream) : _stream(std::move(stream)) {}
    /// The subscription that the source returns ends what it has started.
    explicit Observable(std::function<Subscription(Observer<T>)> subscribe)
        : _stream([subscribe = std::move(subscribe)](const rx::Out& out) { return subscribe(Observer<T>(out)); }) {}

    /// A failure that nobody handles is logged, and so is an exception of next, which goes on listening.
    Subscription operator()(
        std::function<void(const T&)> next, std::function<void(std::exception_ptr)> failed = LogFailure,
        std::function<void()> completed = [] {}) const;

    const rx::Stream& stream() const { return _stream; }

    template <class TChange>
    auto Map(TChange change) const {
        using Changed = std::decay_t<std::invoke_result_t<TChange, const T&>>;
        return Observable<Changed>(_stream.Map([change](const rx::Value& value) -> rx::Value {
            return std::make_shared<const Changed>(change(Of(value)));
        }));
    }
    Observable Filter(std::function<bool(const T&)> condition) const {
        return Observable(_stream.Filter([condition](const rx::Value& value) { return condition(Of(value)); }));
    }
    Observable Merge(const Observable& other) const { return Observable(_stream.Merge(other._stream)); }
    Observable StartWith(T value) const {
        return Observable(_stream.StartWith(std::make_shared<const T>(std::move(value))));
    }
    Observable First() const { return Observable(_stream.First()); }
    Observable First(std::function<bool(const T&)> condition) const { return Filter(std::move(condition)).First(); }
    /// So many attempts in all. Every failure is told, the last one too, which then ends the stream.
    Observable Retry(int attempts, double delay = 0, std::function<void(std::exception_ptr)> failed = {}) const {
        return Observable(_stream.Retry(attempts, delay, std::move(failed)));
    }
    /// Fails with TimeoutError when nothing comes for so long.
    Observable Timeout(double seconds) const { return Observable(_stream.Timeout(seconds)); }
    /// Completes where it would fail.
    Observable SwallowError() const { return Observable(_stream.SwallowError()); }
    /// Tells everything at the start of the next frame, never inside the call that causes it.
    Observable ObserveOnMainThread() const { return Observable(_stream.OnMainThread()); }

    static const T& Of(const rx::Value& value) { return *static_cast<const T*>(value.get()); }

private:
    rx::Stream _stream;
};

/// A stream that code feeds.
template <class T>
class Subject {
public:
    Subject() : _hub(0) {}

    void Next(T value) const { _hub.Next(std::make_shared<const T>(std::move(value))); }
    void Fail(std::exception_ptr exception) const { _hub.Fail(std::move(exception)); }
    void Complete() const { _hub.Complete(); }

    Observable<T> observable() const { return Observable<T>(_hub.stream()); }
    operator Observable<T>() const { return observable(); }
    Subscription operator()(std::function<void(const T&)> next) const { return observable()(std::move(next)); }

protected:
    explicit Subject(std::size_t memory) : _hub(memory) {}

private:
    rx::Hub _hub;
};

/// Tells a newcomer all values so far first.
template <class T>
class ReplaySubject : public Subject<T> {
public:
    ReplaySubject() : Subject<T>(-1) {}
    explicit ReplaySubject(T initial) : ReplaySubject() { this->Next(std::move(initial)); }
};

/// A value that tells its changes, and a newcomer what it is now. Others get it as a const reference, to read.
template <class T>
class ReactiveProperty {
public:
    ReactiveProperty() = default;
    explicit ReactiveProperty(T value) { this->value(std::move(value)); }
    ReactiveProperty(const ReactiveProperty&) = delete;
    ReactiveProperty& operator=(const ReactiveProperty&) = delete;

    bool hasValue() const { return _value.has_value(); }
    const T& value() const { return _value.value(); }
    /// Tells only a different value.
    void value(T value) {
        if (_value == value) return;
        _value = std::move(value);
        Notify();
    }
    /// Tells the value again, changed or not.
    void Notify() const { _hub.Next(std::make_shared<const T>(*_value)); }

    Observable<T> observable() const { return Observable<T>(_hub.stream()); }
    Subscription operator()(std::function<void(const T&)> next) const { return observable()(std::move(next)); }

private:
    std::optional<T> _value;
    rx::Hub _hub{1};
};

namespace rx {

template <class T>
Observable<T> Just(T value) {
    return Observable<T>([value = std::move(value)](Observer<T> observer) {
        observer.next(value);
        observer.completed();
        return Subscription();
    });
}

template <class T>
Observable<T> Never() {
    return {};
}

template <class T, class TException>
Observable<T> Throw(TException exception) {
    return Observable<T>([thrown = std::make_exception_ptr(exception)](Observer<T> observer) {
        observer.failed(thrown);
        return Subscription();
    });
}

Observable<Unit> EveryFrame();
/// Once, so many frames later.
Observable<Unit> Frames(int count);
inline Observable<Unit> NextFrame() { return Frames(1); }

/// Tuples of the first values of all, then of the second ones and so on. The first failure ends it.
template <class... T>
Observable<std::tuple<T...>> Zip(const Observable<T>&... sources) {
    const auto join = []<std::size_t... index>(const Values& values, std::index_sequence<index...>) {
        return std::make_shared<const std::tuple<T...>>(Observable<T>::Of(values[index])...);
    };
    return Observable<std::tuple<T...>>(Zip({sources.stream()...}, [join](const Values& values) -> Value {
        return join(values, std::index_sequence_for<T...>());
    }));
}

template <class T>
Value ListOf(const Values& values) {
    auto list = std::make_shared<std::vector<T>>();
    for (const Value& value : values) list->push_back(Observable<T>::Of(value));
    return list;
}

template <class T>
std::vector<Stream> StreamsOf(const std::vector<Observable<T>>& sources) {
    std::vector<Stream> streams;
    for (const auto& source : sources) streams.push_back(source.stream());
    return streams;
}

/// The same for any number: one empty list when there are none.
template <class T>
Observable<std::vector<T>> Zip(const std::vector<Observable<T>>& sources) {
    return Observable<std::vector<T>>(Zip(StreamsOf(sources), ListOf<T>));
}

/// The newest values whenever one of them changes, from when all have one. Completes at once when there are none.
template <class T>
Observable<std::vector<T>> CombineAll(const std::vector<Observable<T>>& sources) {
    return Observable<std::vector<T>>(Combine(StreamsOf(sources), ListOf<T>));
}

}  // namespace rx

template <class T>
Subscription Observable<T>::operator()(std::function<void(const T&)> next,
                                       std::function<void(std::exception_ptr)> failed,
                                       std::function<void()> completed) const {
    const auto guarded = [next = std::move(next)](const rx::Value& value) {
        try {
            next(Of(value));
        } catch (...) {
            LogFailure(std::current_exception());
        }
    };
    return _stream.Observe(guarded, std::move(failed), std::move(completed));
}

}  // namespace engine
