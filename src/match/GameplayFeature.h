#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// The match, from the server's first message to the result. The order of its features is part of the game: each sees
/// at once what those before it have done, and what those after it do in the next frame.
class GameplayFeature : public ecs::Feature {
public:
    explicit GameplayFeature(Contexts& contexts);
};

}  // namespace game
