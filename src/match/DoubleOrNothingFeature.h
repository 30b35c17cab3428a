#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// The gamble after a won match: the server says who wins, and dice are found that agree with it.
class DoubleOrNothingFeature : public ecs::Feature {
public:
    explicit DoubleOrNothingFeature(Contexts& contexts);
};

}  // namespace game
