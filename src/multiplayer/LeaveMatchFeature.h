#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Takes leave of the match's server, after the last match with this opponent.
class LeaveMatchFeature final : public ecs::Feature {
public:
    explicit LeaveMatchFeature(Contexts& contexts);
};

}  // namespace game
