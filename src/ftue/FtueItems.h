#pragma once

#include "ftue/FtueActionType.h"

/// What new players are shown, each once.
namespace game {

class Contexts;
class FtueContext;

/// Whether the hint is still to come.
bool NeedToShow(FtueContext& ftue, FtueActionType type);
/// Whether the player is being led through the first match.
bool IsGameplayFtueRunning(FtueContext& ftue);

}  // namespace game
