#include "engine/platform/MachineTime.h"

#include <emscripten/emscripten.h>

#include <algorithm>
#include <chrono>

namespace engine {

static double DateInMilliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::system_clock::now().time_since_epoch()).count();
}

/// In some browsers it stands still while the machine sleeps. The date then gets ahead of it, and says by how much.
double MachineSeconds() {
    const double now = emscripten_get_now(), ahead = DateInMilliseconds() - now;
    static const double atStart = ahead;
    static double slept = 0;
    slept = std::max(slept, ahead - atStart);
    return (now + slept) / 1000;
}

/// There is one thread, and nobody tells what others take.
double ThreadSeconds() { return emscripten_get_now() / 1000; }

}  // namespace engine
