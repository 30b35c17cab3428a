#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Rolls for players who have asked for that, and for those who have no other choice.
class AutoRollFeature : public ecs::Feature {
public:
    explicit AutoRollFeature(Contexts& contexts);
};

/// Lets the player choose the die for a checker that is held for a moment.
class DiceSelectPopupFeature : public ecs::Feature {
public:
    explicit DiceSelectPopupFeature(Contexts& contexts);
};

}  // namespace game
