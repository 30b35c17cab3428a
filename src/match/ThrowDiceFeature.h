#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Has the dice thrown (ShowDiceDrop) as soon as the roll is known. Who shows them says when they lie still
/// (DiceDropped).
class ThrowDiceFeature : public ecs::Feature {
public:
    explicit ThrowDiceFeature(Contexts& contexts);
};

}  // namespace game
