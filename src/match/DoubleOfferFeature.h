#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Learns whether the player may double. Comes before the turn starts, or the dice would roll by themselves.
class CanDoubleFeature : public ecs::Feature {
public:
    explicit CanDoubleFeature(Contexts& contexts);
};

/// Offers to double, from either side, and what becomes of them.
class DoubleOfferFeature : public ecs::Feature {
public:
    explicit DoubleOfferFeature(Contexts& contexts);
};

}  // namespace game
