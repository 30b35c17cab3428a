/*
 * On each Execute, turns the clock's last and smoothed frame times into whole frames per second
 * and stores both in the device info context.
 */
#include "util/PerformanceMonitoringFeature.h"

#include <limits>

#include "contexts/Contexts.h"
#include "contexts/DeviceInfo.h"
#include "engine/Clock.h"

namespace game {
namespace {

/// The lowest number if no time has passed.
int FramesPerSecond(float frameSeconds) {
    const float rate = 1 / frameSeconds;
    // 0x1p31f is 2 to the power of 31, the first float too large for int. A frame time of 0 gives
    // infinity, which fails the comparison and so never reaches the cast.
    return rate < 0x1p31f ? static_cast<int>(rate) : std::numeric_limits<int>::min();
}

class FrameRateMonitoringSystem final : public ecs::System, public ecs::ExecutePhase {
public:
    FrameRateMonitoringSystem(DeviceInfoContext& deviceInfo, const engine::Clock& clock)
        : _deviceInfo(deviceInfo), _clock(clock) {}

    void Execute() override {
        _deviceInfo.ReplaceCurrentFrameRate(FramesPerSecond(_clock.deltaTime()));
        _deviceInfo.ReplaceAverageFrameRate(FramesPerSecond(_clock.smoothDeltaTime()));
    }

private:
    // Context and clock are held by reference and must outlive the system.
    DeviceInfoContext& _deviceInfo;
    const engine::Clock& _clock;
};

}  // namespace

PerformanceMonitoringFeature::PerformanceMonitoringFeature(Contexts& contexts, const engine::Clock& clock) {
    Add<FrameRateMonitoringSystem>(contexts.deviceInfo(), clock);
}

}  // namespace game
