#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Gives experience for doubles, hits, blocked opponents and the doubling cube.
class GetXpFeature : public ecs::Feature {
public:
    explicit GetXpFeature(Contexts& contexts);
};

}  // namespace game
