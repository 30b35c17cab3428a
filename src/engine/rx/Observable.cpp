/*
 * Turns exceptions of streams into log entries or text, and makes streams out of the stage's
 * frames. The stage is looked up when somebody subscribes, not when the stream is made.
 */
#include "engine/rx/Observable.h"

#include "engine/Log.h"
#include "engine/scene/Stage.h"

namespace engine {

void LogFailure(std::exception_ptr exception) {
    try {
        // Thrown again so that it is the current exception while LogException runs.
        std::rethrow_exception(exception);
    } catch (...) {
        LogException("a stream");
    }
}

std::string WhatOf(std::exception_ptr exception) {
    try {
        std::rethrow_exception(exception);
    } catch (const std::exception& known) {
        return known.what();
    }
}

namespace rx {

Observable<Unit> EveryFrame() {
    return Observable<Unit>(
        [](Observer<Unit> observer) { return Stage::current().EveryFrame([observer] { observer.next({}); }); });
}

Observable<Unit> Frames(int count) {
    return Observable<Unit>([count](Observer<Unit> observer) {
        // Each subscription counts its own copy: 3 leaves 2, then 1, and the third frame tells.
        return Stage::current().EveryFrame([observer, left = count]() mutable {
            if (--left > 0) return;
            observer.next({});
            observer.completed();
        });
    });
}

}  // namespace rx

}  // namespace engine
