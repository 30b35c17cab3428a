#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Whoever loses the game in the middle of a match hears in the lobby how it has ended.
class LastMatchFeature : public ecs::Feature {
public:
    explicit LastMatchFeature(Contexts& contexts);
};

}  // namespace game
