/*
 * Builds push streams out of nested listeners. An operator only wraps its source in a new Stream;
 * work starts with Observe, when Start gives a listener its callbacks and runs the subscribe
 * function, which feeds the source in turn. Values then travel down through Next, while ending
 * travels up: a listener that ends drops the subscriptions it holds, and those fed into it count
 * as ended too. Hub stands at the head of such a chain and passes what it is told to its
 * listeners.
 */
#include "engine/rx/Stream.h"

#include <deque>

#include "engine/rx/Observable.h"
#include "engine/scene/Stage.h"

namespace engine::rx {

void Listener::Next(const Value& value) {
    if (isEnded()) return;
    // The callback may end the subscription and so drop the last owner of this listener; self
    // keeps it alive until the call is over. This needs a listener that a shared_ptr owns.
    const Out self = shared_from_this();
    try {
        onNext(value);
    } catch (...) {
        Fail(std::current_exception());
    }
}

void Listener::Fail(std::exception_ptr exception) {
    if (isEnded()) return;
    const Out self = shared_from_this();
    // Ending comes before the callback, so a second Fail or Complete from within it is ignored and
    // the sources are already released. Retry subscribes anew from this callback.
    End();
    onFailed(exception);
}

void Listener::Complete() {
    if (isEnded()) return;
    const Out self = shared_from_this();
    End();
    onCompleted();
}

void Listener::End() {
    // The flag goes first, because ending a source can call back into this listener, which must
    // then find itself ended.
    _isEnded = true;
    _sources.End();
}

void Listener::Hold(Subscription source) {
    // A source may finish while it is still being subscribed to. The listener has ended by then,
    // so the subscription isn't stored and ends as the parameter is destroyed.
    if (!isEnded()) _sources += std::move(source);
}

Subscription Stream::Observe(Next next, Failed failed, Completed completed) const {
    return Start(std::make_shared<Listener>(), std::move(next), std::move(failed), std::move(completed));
}

Subscription Stream::Start(const Out& listener, Next next, Failed failed, Completed completed) const {
    listener->onNext = std::move(next);
    listener->onFailed = std::move(failed);
    listener->onCompleted = std::move(completed);
    // The callbacks must be in place by now, since a source may send values during this call. A
    // default Stream has no subscribe function and stays silent.
    if (_subscribe) listener->Hold(_subscribe(listener));
    // The handle holds the listener weakly: the source keeps it alive. Ending the handle calls
    // neither onFailed nor onCompleted.
    return Subscription([weak = std::weak_ptr(listener)] {
        if (const Out listener = weak.lock()) listener->End();
    });
}

void Stream::Feed(const Out& out, Next next, Failed failed, Completed completed) const {
    // Spares a subscription nobody would hear. With StartWith followed by First, the starting
    // value already completes out, so the source is never subscribed to.
    if (out->isEnded()) return;
    if (!next) next = [out](const Value& value) { out->Next(value); };
    if (!failed) failed = [out](std::exception_ptr exception) { out->Fail(exception); };
    if (!completed) completed = [out] { out->Complete(); };
    // The new listener is tied to out twice: it knows out as the one it feeds, and out holds its
    // subscription, so the end of out releases the source.
    out->Hold(Start(std::make_shared<Listener>(out), std::move(next), std::move(failed), std::move(completed)));
}

/// A stream that hears another one through what start sets up.
static Stream Made(std::function<void(const Out&)> start) {
    return Stream([start = std::move(start)](const Out& out) {
        start(out);
        // Empty, because Feed has already put the subscription to the source into out.
        return Subscription();
    });
}

Stream Stream::Map(std::function<Value(const Value&)> change) const {
    return Made([source = *this, change = std::move(change)](const Out& out) {
        // If change throws, the exception is caught in the Next of the listener made by Feed and
        // reaches out as a failure.
        source.Feed(out, [out, change](const Value& value) { out->Next(change(value)); });
    });
}

Stream Stream::Filter(std::function<bool(const Value&)> condition) const {
    return Made([source = *this, condition = std::move(condition)](const Out& out) {
        source.Feed(out, [out, condition](const Value& value) {
            if (condition(value)) out->Next(value);
        });
    });
}

Stream Stream::Merge(const Stream& other) const {
    return Made([first = *this, second = other](const Out& out) {
        // Both closures share this count. The first completion takes it from 2 to 1 and nothing
        // happens; the second makes it 0 and completes out. A failure of either one passes
        // straight through and ends both.
        const auto running = std::make_shared<int>(2);
        const auto completed = [out, running] {
            if (--*running == 0) out->Complete();
        };
        first.Feed(out, {}, {}, completed);
        second.Feed(out, {}, {}, completed);
    });
}

Stream Stream::StartWith(Value value) const {
    return Made([source = *this, value = std::move(value)](const Out& out) {
        out->Next(value);
        source.Feed(out);
    });
}

Stream Stream::First() const {
    return Made([source = *this](const Out& out) {
        source.Feed(out, [out](const Value& value) {
            out->Next(value);
            out->Complete();
        });
    });
}

// The number of attempts includes the current one: with 3, the source is subscribed to at most
// three times, and the third failure goes to out. Zero or less acts like 1. The failed callback
// hears each failure, the last included, and values sent before a failure aren't taken back.
static void Attempt(const Stream& source, const Out& out, int attempts, double delay, const Stream::Failed& failed) {
    source.Feed(out, {}, [=](std::exception_ptr exception) {
        if (failed) failed(exception);
        if (attempts <= 1) return out->Fail(exception);
        const auto again = [=] { Attempt(source, out, attempts - 1, delay, failed); };
        if (delay <= 0) return again();
        // Held by out, so that ending out during the wait also cancels the next attempt.
        out->Hold(Stage::current().After(delay, again));
    });
}

Stream Stream::Retry(int attempts, double delay, Failed failed) const {
    return Made([=, source = *this](const Out& out) { Attempt(source, out, attempts, delay, failed); });
}

Stream Stream::Timeout(double seconds) const {
    return Made([=, source = *this](const Out& out) {
        const auto timer = std::make_shared<Subscription>();
        // The pending timer belongs to out through the subscription held below, so a strong
        // reference here would close a cycle. Assigning a new timer ends the previous one.
        const auto restart = [=, weak = std::weak_ptr(out)] {
            *timer = Stage::current().After(seconds, [weak] {
                if (const Out out = weak.lock()) out->Fail(std::make_exception_ptr(TimeoutError()));
            });
        };
        restart();
        out->Hold(Subscription([timer] { timer->End(); }));
        source.Feed(out, [=](const Value& value) {
            // Restarting comes before handing on: if Next ends out, the timer just started is
            // stopped with it, whereas a later restart would leave one running.
            restart();
            out->Next(value);
        });
    });
}

Stream Stream::SwallowError() const {
    return Made(
        [source = *this](const Out& out) { source.Feed(out, {}, [out](std::exception_ptr) { out->Complete(); }); });
}

Stream Stream::OnMainThread() const {
    return Made([source = *this](const Out& out) {
        const auto later = [out](std::function<void()> action) {
            // Without Forget the temporary subscription would cancel the action at the end of this
            // statement.
            Stage::current().After(0, std::move(action)).Forget();
        };
        // Failure and completion take the same detour as values. Sent directly, they would end out
        // while earlier values were still queued, and out would drop those.
        source.Feed(
            out, [=](const Value& value) { later([=] { out->Next(value); }); },
            [=](std::exception_ptr exception) { later([=] { out->Fail(exception); }); },
            [=] { later([=] { out->Complete(); }); });
    });
}

Stream Zip(std::vector<Stream> streams, std::function<Value(const Values&)> join) {
    return Made([streams = std::move(streams), join = std::move(join)](const Out& out) {
        struct Source {
            std::deque<Value> waiting;
            bool isComplete = false;
        };
        const auto sources = std::make_shared<std::vector<Source>>(streams.size());
        // A dry source can't contribute to another set, so no further result is possible.
        const auto isDry = [](const Source& source) { return source.isComplete && source.waiting.empty(); };
        if (streams.empty()) {
            out->Next(join({}));
            out->Complete();
        }
        for (std::size_t i = 0; i < streams.size(); ++i) {
            const auto next = [=](const Value& value) {
                (*sources)[i].waiting.push_back(value);
                // Example: A sends 1 and 2, then B sends 10. The first two calls return here, the
                // third joins 1 with 10, and 2 stays waiting.
                if (std::ranges::any_of(*sources, [](const Source& source) { return source.waiting.empty(); })) return;
                Values values;
                for (Source& source : *sources) {
                    values.push_back(source.waiting.front());
                    source.waiting.pop_front();
                }
                out->Next(join(values));
                // A source that completed earlier with values left over becomes dry only now. If A
                // completed with 2 waiting, B's 20 gives the last result and then completion.
                if (std::ranges::any_of(*sources, isDry)) out->Complete();
            };
            const auto completed = [=] {
                (*sources)[i].isComplete = true;
                if (isDry((*sources)[i])) out->Complete();
            };
            streams[i].Feed(out, next, {}, completed);
        }
    });
}

Stream Combine(std::vector<Stream> streams, std::function<Value(const Values&)> join) {
    return Made([streams = std::move(streams), join = std::move(join)](const Out& out) {
        // Null marks a stream that hasn't sent anything, so a null value counts as none.
        const auto newest = std::make_shared<Values>(streams.size());
        const auto running = std::make_shared<std::size_t>(streams.size());
        if (streams.empty()) out->Complete();
        for (std::size_t i = 0; i < streams.size(); ++i) {
            const auto next = [=](const Value& value) {
                (*newest)[i] = value;
                if (std::ranges::all_of(*newest, [](const Value& value) { return value != nullptr; }))
                    out->Next(join(*newest));
            };
            const auto completed = [=] {
                // The newest value of a completed stream stays in use for the others, so
                // completion waits for the last of them.
                if (--*running == 0) out->Complete();
            };
            streams[i].Feed(out, next, {}, completed);
        }
    });
}

struct Hub::State {
    std::size_t memory;
    std::deque<Value> values;
    std::vector<Out> listeners;
    bool isEnded = false;
    std::exception_ptr exception;
};

Hub::Hub(std::size_t memory) : _state(std::make_shared<State>(State{memory, {}, {}, false, {}})) {}

void Hub::Next(Value value) const {
    // A listener may destroy the Hub during this call; the local reference keeps the state until
    // the end.
    const auto state = _state;
    if (state->isEnded) return;
    if (state->memory > 0) {
        // With a memory of 2 holding 1 and 2, the value 3 pushes out 1.
        if (state->values.size() == state->memory) state->values.pop_front();
        state->values.push_back(value);
    }
    // Listeners may come and go during the calls, which would upset a loop over the list itself. A
    // newcomer isn't in the copy, but gets this value from memory.
    const auto listeners = state->listeners;
    for (const Out& listener : listeners) listener->Next(value);
}

void Hub::Fail(std::exception_ptr exception) const {
    if (std::exchange(_state->isEnded, true)) return;
    _state->exception = exception;
    // Taking the list out first lets listeners unsubscribe during the loop, and frees the state
    // from them.
    for (const Out& listener : std::exchange(_state->listeners, {})) listener->Fail(exception);
}

void Hub::Complete() const {
    if (std::exchange(_state->isEnded, true)) return;
    for (const Out& listener : std::exchange(_state->listeners, {})) listener->Complete();
}

Stream Hub::stream() const {
    return Stream([weak = std::weak_ptr(_state)](const Out& out) {
        const auto state = weak.lock();
        if (!state) return Subscription();
        const auto values = state->values;
        for (const Value& value : values) out->Next(value);
        if (state->isEnded) {
            if (state->exception) out->Fail(state->exception);
            // After a failure this does nothing, as the listener has already ended.
            out->Complete();
            return Subscription();
        }
        // If the replay has ended out, Hold drops the subscription returned below, which removes
        // this entry again.
        state->listeners.push_back(out);
        // The raw pointer is only compared. A shared one would make the listener own itself
        // through its subscription.
        return Subscription([weak, listener = out.get()] {
            if (const auto state = weak.lock())
                std::erase_if(state->listeners, [=](const Out& other) { return other.get() == listener; });
        });
    });
}

}  // namespace engine::rx
