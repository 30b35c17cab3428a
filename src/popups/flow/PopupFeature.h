#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// All that popups do by themselves.
class PopupFeature final : public ecs::Feature {
public:
    explicit PopupFeature(Contexts& contexts);
};

}  // namespace game
