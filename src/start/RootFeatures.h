#pragma once

#include <memory>

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// All systems of the game, in the order in which they have their turns.
std::unique_ptr<ecs::Feature> CreateSystems(Contexts& contexts);

/// They have their turns after the others.
std::unique_ptr<ecs::Feature> CreateLogSystems(Contexts& contexts);

}  // namespace game
