#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// The player only has to press a button to roll when there is something else to choose.
class RollButtonFeature : public ecs::Feature {
public:
    explicit RollButtonFeature(Contexts& contexts);
};

/// Reports a roll button that was due and didn't appear.
class RollButtonAppearanceTimerFeature : public ecs::Feature {
public:
    explicit RollButtonAppearanceTimerFeature(Contexts& contexts);
};

}  // namespace game
