#pragma once

#include <cstdint>

namespace engine {

/// The one source of time. In tests each frame lasts a fixed time, so that minutes pass in seconds and every run is
/// the same; then the time of day moves with the frames too.
class Clock {
public:
    /// Follows the machine's clock.
    Clock();
    /// Moves by this much each frame.
    explicit Clock(double secondsPerFrame, std::int64_t unixMilliseconds = 1'800'000'000'000);

    void NextFrame();
    bool isStepped() const { return _step > 0; }

    int frame() const { return _frame; }
    /// Seconds since the frame before, scaled; never more than a third, so that a pause isn't made up for.
    float deltaTime() const { return static_cast<float>(_delta * _scale); }
    float smoothDeltaTime() const { return static_cast<float>(_smoothDelta * _scale); }
    float unscaledDeltaTime() const { return static_cast<float>(_delta); }
    /// Scaled seconds since the start, the same all through a frame.
    double time() const { return _time; }
    /// Whether time() has come so far, give or take what summing up frames loses.
    bool isPast(double time) const { return _time >= time - 1e-6; }
    /// Unscaled seconds since the start; goes on within a frame unless stepped.
    double realTime() const;
    /// Goes on evenly from the date that the machine had at the start, asleep or awake, whatever its clock is set to.
    std::int64_t unixMilliseconds() const;

    void timeScale(double scale) { _scale = scale; }

private:
    double _step = 0, _scale = 1, _delta = 0, _smoothDelta = 0, _time = 0, _realTime = 0, _origin = 0;
    std::int64_t _unixOrigin = 0;
    int _frame = 0;
};

}  // namespace engine
