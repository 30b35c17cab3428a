#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Chooses the board that the lobby highlights, and whether it shows its regular or its special boards. Of the three
/// ways to choose, the configuration lets one run; the last board played on wins over each of them.
class BoardFocusFeature final : public ecs::Feature {
public:
    explicit BoardFocusFeature(Contexts& contexts);
};

}  // namespace game
