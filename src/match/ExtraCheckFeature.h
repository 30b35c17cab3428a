#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Tells the log when dice never came, and when the player lost in a way that looks wrong.
class ExtraCheckFeature : public ecs::Feature {
public:
    explicit ExtraCheckFeature(Contexts& contexts);
};

}  // namespace game
