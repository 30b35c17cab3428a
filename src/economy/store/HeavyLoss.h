#pragma once

#include <cstdint>

namespace game {

/// Whether a player should be offered coins who has lost so many and has these left. Small purses bear less.
bool IsHeavyLoss(std::int64_t lost, std::int64_t left);

}  // namespace game
