/*
 * Measures time by the machine or in fixed steps, as the constructor chose; NextFrame must run
 * once a frame to move the sums that the getters read.
 */
#include "engine/Clock.h"

#include <algorithm>
#include <chrono>

#include "engine/platform/MachineTime.h"

namespace engine {

constexpr double LongestFrame = 1. / 3;

static std::int64_t MachineDate() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

Clock::Clock() : _origin(MachineSeconds()), _unixOrigin(MachineDate()) {}

Clock::Clock(double secondsPerFrame, std::int64_t unixMilliseconds)
    : _step(secondsPerFrame), _smoothDelta(secondsPerFrame), _unixOrigin(unixMilliseconds) {}

void Clock::NextFrame() {
    const double now = isStepped() ? _realTime + _step : MachineSeconds() - _origin;
    // After a pause of 5 seconds _delta is a third, while _realTime still takes in the full 5.
    _delta = isStepped() ? _step : std::min(now - _realTime, LongestFrame);
    _smoothDelta = _frame == 0 ? _delta : _smoothDelta * .8 + _delta * .2;
    _realTime = now;
    _time += _delta * _scale;
    ++_frame;
}

double Clock::realTime() const { return isStepped() ? _realTime : MachineSeconds() - _origin; }

// The cast cuts off, so .5 rounds to the nearest: 16.67 ms gives 17, not 16.
std::int64_t Clock::unixMilliseconds() const { return _unixOrigin + static_cast<std::int64_t>(realTime() * 1000 + .5); }

}  // namespace engine
