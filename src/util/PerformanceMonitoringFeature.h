#pragma once

#include "ecs/Systems.h"

namespace engine {
class Clock;
}

namespace game {

class Contexts;

/// Keeps the current and the smoothed frame rate.
class PerformanceMonitoringFeature final : public ecs::Feature {
public:
    PerformanceMonitoringFeature(Contexts& contexts, const engine::Clock& clock);
};

}  // namespace game
