#pragma once

#include <cstdint>

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// After a match: offers up to two boards with higher stakes, and starts matching on the one that is chosen.
class IncreaseBetFeature : public ecs::Feature {
public:
    explicit IncreaseBetFeature(Contexts& contexts);
};

/// How often a board lets the bet grow, as a power of two up to 64; 0 if it can't.
int GetDoublesAmount(std::int64_t minBet, std::int64_t maxBet);

}  // namespace game
