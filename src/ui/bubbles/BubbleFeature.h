#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Passes requests for bubbles on to whoever shows them. Comes last among the popups.
class BubbleFeature final : public ecs::Feature {
public:
    explicit BubbleFeature(Contexts& contexts);
};

}  // namespace game
