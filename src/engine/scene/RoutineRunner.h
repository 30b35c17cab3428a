#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Routine.h"

namespace engine {

class Component;

class RoutineRunner {
public:
    RoutineRunner();
    ~RoutineRunner();

    int Start(const Component& owner, Routine routine);
    void Stop(int number);
    void StopAll(const Component& owner);
    /// Goes on with those whose wait is over, each one step.
    void Run(bool atEndOfFrame);

private:
    struct Task;

    void Resume(Task& task);
    void DropEnded();

    std::vector<std::unique_ptr<Task>> _tasks;
    int _last = 0, _depth = 0;
};

}  // namespace engine
