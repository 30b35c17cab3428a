#pragma once

#include "gameflow/ActionSource.h"

namespace game {

class Contexts;
struct LuckyHeistResponse;

/// From the lobby, if the heist is open to the player. What else the lobby wanted to show is left out.
void EnterLuckyHeist(Contexts& contexts, ActionSource source);
/// How much of the dynamite for the next door the player has; 1 or more opens it.
float ShareOfDynamites(const LuckyHeistResponse& heist);

}  // namespace game
