#pragma once

#include <cstdint>

#include "gameflow/EndMatchState.h"

/// The board that is played on, what is at stake there, and how far the end of the match has come.
namespace game {

class Contexts;
class GameplayContext;
class GameplayEntity;
struct LevelInfoComponent;

/// Null when no board was chosen.
GameplayEntity* LevelEntity(GameplayContext& gameplay);
const LevelInfoComponent* LevelInfo(GameplayContext& gameplay);
bool IsAgainstTheClockLocation(GameplayContext& gameplay);
bool IsAchievementsLocation(GameplayContext& gameplay);
/// Whether it is the one that Break-the-Board promotes now.
bool IsBreakTheBoardLocation(Contexts& contexts);

/// Whether the player may offer to double.
bool CanDouble(GameplayContext& gameplay);
/// 0 outside a match.
std::int64_t CurrentBet(GameplayContext& gameplay);
/// What it will be once the next double has been taken.
std::int64_t DoubledBet(GameplayContext& gameplay);
/// The most that both sides can cover; 0 while one of them is unknown.
std::int64_t CalculateMaxBet(Contexts& contexts);
/// What the player loses at worst.
std::int64_t PotentialLostValue(Contexts& contexts);

/// How often a board lets the bet grow, as a power of two up to 64; 0 if it can't.
int GetDoublesAmount(std::int64_t minBet, std::int64_t maxBet);

/// The steps after the match, one after the other.
bool IsIn(GameplayContext& gameplay, EndMatchState state);
bool PassedState(GameplayContext& gameplay, EndMatchState state);

/// Whether the player has gone to the lobby, to another opponent or to "Double or nothing", or is on the way there.
/// What the last one's table still tells doesn't matter any more.
bool HasPlayerLeft(Contexts& contexts);
/// Whether the opponent has gone before or after the match. During it the server's last word follows.
bool HasOpponentLeftOutsideMatch(GameplayContext& gameplay);

/// Whether the match was played for a Break-the-Board promotion that is over by now.
bool HasBreakTheBoardEnded(Contexts& contexts);
/// Whether the board is still there for another match.
bool IsAllowedToPlayNextRound(GameplayContext& gameplay);
bool ShowPlayAgainButtonInEndGamePopup(Contexts& contexts);

}  // namespace game
