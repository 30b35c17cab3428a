#pragma once

#include "engine/Math.h"

namespace game {

class Contexts;
struct InputEventComponent;

/// Shows beside the gift that was tapped what is inside, or hands it over if it has been won. The bias is how far the
/// label stands from it.
void LookIntoGift(Contexts& contexts, const InputEventComponent& tap, engine::Vector2 bias);

}  // namespace game
