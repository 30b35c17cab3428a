/*
 * Jobs wait in a first-in, first-out line and move to a map of running ones, keyed by number.
 * Scheduling, resizing and the end of a job all lead to StartWaiting, the one place where jobs
 * start.
 */
#include "backend/http/ParallelActionsScheduler.h"

#include "app/BuildSettings.h"

namespace game {

ParallelActionsScheduler::ParallelActionsScheduler()
    : ParallelActionsScheduler(BuildSettings::IsMobilePlatform() ? 3 : 8) {}

void ParallelActionsScheduler::SetQueueSize(int maxQueueSize) {
    _maxQueueSize = maxQueueSize;
    StartWaiting();
}

void ParallelActionsScheduler::Schedule(Start start) {
    _waiting.push_back(std::move(start));
    StartWaiting();
}

void ParallelActionsScheduler::ReleaseOne(int number) {
    // Taking the entry out frees its place before StartWaiting counts, while the subscription
    // itself is held until this method returns.
    const auto ended = _running.extract(number);
    StartWaiting();
}

void ParallelActionsScheduler::StartWaiting() {
    // A lowered limit stops nothing: with five running and a new limit of 3, the next job starts
    // when three have ended.
    while (!_waiting.empty() && static_cast<int>(_running.size()) < _maxQueueSize) {
        const Start start = std::move(_waiting.front());
        _waiting.pop_front();
        const int number = ++_lastNumber;
        // The place is taken before the job starts, because a job may end inside start() and
        // ReleaseOne must then find its entry. Added afterwards, the entry of such a job would
        // never be released.
        _running[number];
        engine::Subscription job = start(number);
        // It may have ended already.
        if (const auto running = _running.find(number); running != _running.end()) running->second = std::move(job);
    }
}

}  // namespace game
