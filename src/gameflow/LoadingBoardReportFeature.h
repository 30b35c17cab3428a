#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Tells the player, and us, when a board doesn't arrive.
class LoadingBoardReportFeature final : public ecs::Feature {
public:
    explicit LoadingBoardReportFeature(Contexts& contexts);
};

}  // namespace game
