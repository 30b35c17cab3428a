/*
 * Runs coroutines in steps on behalf of components. Start puts a routine into a task and resumes
 * it at once up to its first wait; Run later resumes those whose wait is over. Stop and StopAll
 * only mark tasks as ended, and DropEnded destroys them once no Run or Resume is under way.
 */
#include "engine/scene/Routine.h"

#include "engine/Log.h"
#include "engine/scene/Component.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/RoutineRunner.h"
#include "engine/scene/Stage.h"

namespace engine {

struct RoutineRunner::Task {
    const Component* owner;
    int number;
    Routine routine;
    RoutineChain chain;
    bool isRunning = false, isEnded = false;
};

RoutineRunner::RoutineRunner() = default;

RoutineRunner::~RoutineRunner() = default;

int RoutineRunner::Start(const Component& owner, Routine routine) {
    const int number = ++_last;
    // The task lives on the heap because the promise keeps a pointer to its chain, which must not
    // move when _tasks grows.
    Task& task = *_tasks.emplace_back(new Task{&owner, number, std::move(routine), {}});
    task.chain.innermost = task.routine._handle;
    task.routine._handle.promise().chain = &task.chain;
    Resume(task);
    return number;
}

void RoutineRunner::Resume(Task& task) {
    ++_depth;
    task.isRunning = true;
    // Cleared first, since the routine stores its next wait here while it runs.
    task.chain.wait = {};
    task.chain.innermost.resume();
    task.isRunning = false;
    if (task.routine.isDone()) {
        task.isEnded = true;
        try {
            // Only what escapes the outermost routine arrives here; an inner one's exception is
            // rethrown in its caller by RoutineCall.
            if (const auto exception = task.routine._handle.promise().exception) std::rethrow_exception(exception);
        } catch (...) {
            LogException("a routine of " + std::string(task.owner->type().name()));
        }
    }
    --_depth;
    DropEnded();
}

void RoutineRunner::Run(bool atEndOfFrame) {
    ++_depth;
    // The count is taken beforehand, so routines started during this pass aren't resumed again in
    // it.
    for (std::size_t i = 0, count = _tasks.size(); i < count; ++i) {
        Task& task = *_tasks[i];
        if (task.isEnded || task.isRunning || task.chain.wait.isForEndOfFrame != atEndOfFrame) continue;
        try {
            if (task.chain.wait.isOver && !task.chain.wait.isOver()) continue;
        } catch (...) {
            task.isEnded = true;
            LogException("what a routine of " + std::string(task.owner->type().name()) + " waits for");
            continue;
        }
        // The condition just called may itself have stopped this task.
        if (!task.isEnded) Resume(task);
    }
    --_depth;
    DropEnded();
}

void RoutineRunner::Stop(int number) {
    for (const auto& task : _tasks)
        if (task->number == number) task->isEnded = true;
    DropEnded();
}

void RoutineRunner::StopAll(const Component& owner) {
    for (const auto& task : _tasks)
        if (task->owner == &owner) task->isEnded = true;
    DropEnded();
}

/// What a routine holds may stop others when it goes, and a running one can't go: all that waits for the outermost
/// call.
void RoutineRunner::DropEnded() {
    if (_depth > 0) return;
    const auto ended = std::stable_partition(_tasks.begin(), _tasks.end(), [](auto& task) { return !task->isEnded; });
    // Moved out before the erase, so that destructors which call Stop find _tasks in order.
    const std::vector<std::unique_ptr<Task>> dropped(std::make_move_iterator(ended),
                                                     std::make_move_iterator(_tasks.end()));
    _tasks.erase(ended, _tasks.end());
}

Routine::Wait NextFrame() { return Frames(1); }

Routine::Wait Frames(int count) {
    const Clock& clock = Stage::current().clock();
    // Frames(1) called in frame 10 is over from frame 11 on.
    return {[&clock, last = clock.frame() + count] { return clock.frame() >= last; }};
}

Routine::Wait Seconds(double seconds) {
    const Clock& clock = Stage::current().clock();
    // The end is fixed when the wait is made, not when it is awaited.
    return {[&clock, end = clock.time() + seconds] { return clock.isPast(end); }};
}

Routine::Wait RealSeconds(double seconds) {
    const Clock& clock = Stage::current().clock();
    return {[&clock, end = clock.realTime() + seconds] { return clock.realTime() >= end - 1e-6; }};
}

Routine::Wait EndOfFrame() { return {{}, true}; }

Routine::Wait Until(std::function<bool()> condition) { return {std::move(condition)}; }

}  // namespace engine
