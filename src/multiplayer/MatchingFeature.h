#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Finds an opponent, opens the match and, when it is left, goes back to where another can be searched for: the states
/// of MatchingFlow, one after the other.
class MatchingFeature final : public ecs::Feature {
public:
    explicit MatchingFeature(Contexts& contexts);
};

}  // namespace game
