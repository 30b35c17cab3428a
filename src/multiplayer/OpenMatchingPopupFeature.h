#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Shows the search when the board is there and its description has gone.
class OpenMatchingPopupFeature final : public ecs::Feature {
public:
    explicit OpenMatchingPopupFeature(Contexts& contexts);
};

}  // namespace game
