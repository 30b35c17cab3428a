#include <limits>

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DeviceInfo.h"
#include "engine/scene/Stage.h"

namespace game {

/// The lowest number if no time has passed.
static int FramesPerSecond(float frameSeconds) {
    const float rate = 1 / frameSeconds;
    return rate < 0x1p31f ? static_cast<int>(rate) : std::numeric_limits<int>::min();
}

/// Keeps the current and the smoothed frame rate.
void PerformanceMonitoringFeature(ecs::Feature& performance, Contexts& contexts) {
    performance.EachFrame("FrameRateMonitoringSystem", [&] {
        const engine::Clock& clock = engine::Stage::current().clock();
        contexts.deviceInfo().ReplaceCurrentFrameRate(FramesPerSecond(clock.deltaTime()));
        contexts.deviceInfo().ReplaceAverageFrameRate(FramesPerSecond(clock.smoothDeltaTime()));
    });
}

}  // namespace game
