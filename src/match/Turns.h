#pragma once

#include <cstdint>
#include <vector>

#include "backend/records/PassInfo.h"
#include "match/GameplayPlayerType.h"
#include "match/MatchStatus.h"
#include "match/Pass.h"

/// What every system of a match asks: whose turn it is and how far it has come.
///
/// A turn is a chain of steps, each an entity with Action. The first carries the roll (DiceDrop). Choosing a pass
/// closes a step with that Pass and opens the next with the dice that are left; a last one is marked MoveComplete.
/// TurnComplete ends the turn, and MoveOrder goes on to the other side.
namespace game {

class BackendContext;
class Contexts;
class GameplayContext;
class GameplayEntity;
struct PassComponent;

bool MatchIs(GameplayContext& gameplay, MatchStatus status);
/// None while there is no match.
GameplayPlayerType GetMoveOrderPlayerType(GameplayContext& gameplay);
bool IsMoveBy(GameplayContext& gameplay, GameplayPlayerType player);
/// What the server has opened the current turn with, or null.
GameplayEntity* FindTurnStart(GameplayContext& gameplay);
bool HasTurnStart(GameplayContext& gameplay);
bool IsOpponentsTurn(GameplayContext& gameplay);

/// The current step; null when the turn has none yet.
GameplayEntity* GetLastActionEntity(GameplayContext& gameplay);
/// The step with the roll of the current turn, or null.
GameplayEntity* GetCurrentDice(GameplayContext& gameplay);
/// Whether the server has rolled anything that can be thrown; the log says so if not.
bool IsRoll(const std::vector<int>& dice);
/// Gives the roll to the turn's first step, and with it the values to play.
void SetRoll(GameplayEntity& dice, int first, int second);
/// Opens the next step of the side that moves.
GameplayEntity& AddStep(GameplayContext& gameplay, std::vector<int> availableValues, int turnOrder);
/// Closes the step with one of its passes and opens the next.
void PlayPass(GameplayContext& gameplay, GameplayEntity& step, const Pass& pass);
/// Ends the turn.
void TurnComplete(GameplayContext& gameplay);
/// The server answers with the board as it stands, or with how the match has ended.
void AskForMatch(Contexts& contexts);
/// Tells the server that the client has shown everything so far.
void SendReady(BackendContext& backend);

/// Whether the side that moves has borne off its last checker.
bool IsRoundComplete(GameplayContext& gameplay);

Pass ToRecord(const PassComponent& pass);
/// One pass for each die.
std::vector<PassInfo> SplitLongPasses(const std::vector<Pass>& passes);
/// What has been played in this turn, oldest first and one pass for each die.
std::vector<PassInfo> GetPassesOfCurrentMove(GameplayContext& gameplay);

/// What the turn has left, in milliseconds; less than none when its time is up.
inline constexpr std::int64_t TurnNotStarted = INT64_MIN;
std::int64_t GetTimerTime(GameplayContext& gameplay, std::int64_t serverTime);
/// The turn ends soon, has ended or hasn't begun.
bool IsEmergencyTimerNow(Contexts& contexts);

}  // namespace game
