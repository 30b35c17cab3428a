#pragma once

#include <cstdint>

namespace game {
struct SlotsResult;
}

namespace game::practice {

class Chance;

/// What the reels show, and what that pays with so many lines.
SlotsResult SpinReels(Chance& chance, std::int64_t bet, int played);

}  // namespace game::practice
