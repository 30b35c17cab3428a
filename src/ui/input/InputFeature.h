#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// What the elements of every view do: a system for each, in the order of the views in ViewsLookup.
class InputFeature final : public ecs::Feature {
public:
    explicit InputFeature(Contexts& contexts);
};

}  // namespace game
