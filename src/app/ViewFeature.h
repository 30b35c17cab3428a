#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Brings changed data to the views on the screen. Belongs behind the features that change it.
class ViewFeature : public ecs::Feature {
public:
    explicit ViewFeature(Contexts& contexts);
};

}  // namespace game
