#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <utility>

namespace engine {

/// A function that goes on over several frames: it may co_await the waits below and other routines.
///
/// g++ 12 destroys some temporaries twice in an expression with co_await: give records and lambdas that capture texts
/// a name on the line before. A routine that is a lambda takes parameters, it captures nothing.
class Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    explicit Routine(Handle handle) : _handle(handle) {}
    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    /// Cancels it, with all that it waits for.
    ~Routine() {
        if (_handle) _handle.destroy();
    }

    bool isDone() const { return !_handle || _handle.done(); }

    /// What a routine waits for: it goes on in the first frame in which this holds.
    struct Wait {
        Wait(std::function<bool()> isOver = {}, bool isForEndOfFrame = false)
            : isOver(std::move(isOver)), isForEndOfFrame(isForEndOfFrame) {}

        std::function<bool()> isOver;
        bool isForEndOfFrame;
    };

    auto operator co_await() const noexcept;

private:
    friend class RoutineRunner;

    Handle _handle;
};

/// The chain of routines that wait for one another; only the innermost is resumed.
struct RoutineChain {
    std::coroutine_handle<> innermost;
    Routine::Wait wait;
};

struct Routine::promise_type {
    std::coroutine_handle<> caller;
    RoutineChain* chain = nullptr;
    std::exception_ptr exception;

    struct ReturnToCaller {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle ended) const noexcept {
            const promise_type& promise = ended.promise();
            if (!promise.caller) return std::noop_coroutine();
            promise.chain->innermost = promise.caller;
            return promise.caller;
        }
        void await_resume() const noexcept {}
    };

    struct Suspend {
        Suspend(promise_type& promise, Wait wait) : promise(promise), wait(std::move(wait)) {}

        promise_type& promise;
        Wait wait;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) { promise.chain->wait = std::move(wait); }
        void await_resume() const noexcept {}
    };

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    ReturnToCaller final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception() { exception = std::current_exception(); }

    Suspend await_transform(Wait wait) { return {*this, std::move(wait)}; }
    template <class TAwaitable>
    TAwaitable&& await_transform(TAwaitable&& other) const {
        return std::forward<TAwaitable>(other);
    }
};

struct RoutineCall {
    Routine::Handle called;

    bool await_ready() const noexcept { return !called || called.done(); }
    std::coroutine_handle<> await_suspend(Routine::Handle caller) const noexcept {
        called.promise().caller = caller;
        called.promise().chain = caller.promise().chain;
        called.promise().chain->innermost = called;
        return called;
    }
    void await_resume() const {
        if (called && called.promise().exception) std::rethrow_exception(called.promise().exception);
    }
};

inline auto Routine::operator co_await() const noexcept { return RoutineCall{_handle}; }

Routine::Wait NextFrame();
Routine::Wait Frames(int count);
/// Of game time.
Routine::Wait Seconds(double seconds);
/// Whatever the time scale.
Routine::Wait RealSeconds(double seconds);
/// After the game's systems and the late hooks, before drawing.
Routine::Wait EndOfFrame();
Routine::Wait Until(std::function<bool()> condition);

}  // namespace engine
