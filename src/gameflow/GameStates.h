#pragma once

#include "gameflow/BackToChallengeState.h"
#include "gameflow/GameState.h"
#include "gameflow/Graduate.h"

/// Where the game is: contexts.gameFlow().ReplaceGameState(state) moves it, from any state to any other. Setting the
/// state that it is in already runs everything that reacts to it again.
namespace game {

class GameFlowContext;

bool IsIn(GameFlowContext& gameFlow, GameState state);
bool IsNotIn(GameFlowContext& gameFlow, GameState state);
/// A step of the return to the challenge after a match.
bool IsIn(GameFlowContext& gameFlow, BackToChallengeState state);
bool IsNotIn(GameFlowContext& gameFlow, BackToChallengeState state);

/// After a game, with what the lobby has to show then.
void ReturnToLobby(GameFlowContext& gameFlow);

/// A screen that the player chooses the next game on.
bool IsLobbyExtended(GameState state);
/// Also false while there is no state.
bool IsInLobbyExtended(GameFlowContext& gameFlow);
bool IsInGame(GameState state);
/// From the choice of a board until its table is left. What doesn't belong to it waits.
bool HasSatDown(GameFlowContext& gameFlow);

/// The player is in the lobby, not on the way to a board, and it has nothing left to show by itself.
bool IsLobbyQuiet(GameFlowContext& gameFlow);

/// Whether a board is being made ready, or is and hasn't been left yet.
bool IsPreparingBoard(GameFlowContext& gameFlow);

/// Moves the preloader's bar some way towards the milestone.
void ReplacePreloadedPercent(GameFlowContext& gameFlow, Graduate milestone);

/// Asks for the other screen mode, unless it changed within the last second.
void SwitchFullScreen(GameFlowContext& gameFlow);
void RecordScreenMode(GameFlowContext& gameFlow, bool isFullscreen);

}  // namespace game
