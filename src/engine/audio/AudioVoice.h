#pragma once

#include <atomic>

namespace engine {

/// How a sound plays now. The sound card's thread reads it.
struct AudioVoice {
    std::atomic<float> loudness = 0, pitch = 1;
    std::atomic<bool> isLooping = false, isStopped = false;
};

}  // namespace engine
