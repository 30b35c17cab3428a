/*
 * Reads the system's clocks as seconds, for the machine and for the calling thread.
 */
#include "engine/platform/MachineTime.h"

#include <ctime>
#include <optional>

namespace engine {

/// Nothing when the machine has no such clock.
static std::optional<double> Seconds(clockid_t clock) {
    timespec time{};
    if (clock_gettime(clock, &time) != 0) return {};
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

double MachineSeconds() {
#ifdef CLOCK_BOOTTIME
    if (const auto seconds = Seconds(CLOCK_BOOTTIME)) return *seconds;
#endif
    // Reached when the boot clock is unknown to the headers or to the running system; on Linux
    // this one stands still during sleep.
    return Seconds(CLOCK_MONOTONIC).value();
}

double ThreadSeconds() { return Seconds(CLOCK_THREAD_CPUTIME_ID).value_or(0); }

}  // namespace engine
