#pragma once

#include "ftue/FtueActionType.h"

/// What new players are shown, each once.
namespace game {

class Contexts;
class FtueContext;
class FtueEntity;

/// Null when the server doesn't know of it.
FtueEntity* FindFtueItem(FtueContext& ftue, FtueActionType type);
/// Whether the hint is still to come.
bool NeedToShow(FtueContext& ftue, FtueActionType type);
/// It doesn't come again, whether the server hears of it or not.
void MarkFtueItemAsShown(Contexts& contexts, FtueActionType type);
/// For one of the lobby, when it helps once more: at once, whatever has been shown before.
void ShowFtueItemAgain(FtueContext& ftue, FtueActionType type);
/// Whether the player is being led through the first match.
bool IsGameplayFtueRunning(FtueContext& ftue);
/// Whether it is the turn that is played as told: nothing can be taken back.
bool IsGuided(FtueContext& ftue);

}  // namespace game
