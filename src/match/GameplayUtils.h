#pragma once

#include "backend/records/BoardState.h"

/// The board of a match: 28 places, each an entity with Index and Point.
namespace game {

class Board;
class GameplayContext;
class GameplayEntity;

/// Null without such a place.
GameplayEntity* FindPoint(GameplayContext& gameplay, int index);

/// The checkers of all places: the player's positive, the opponent's negative.
BoardState GetBoardState(GameplayContext& gameplay);
Board GetBoard(GameplayContext& gameplay);
/// Changes the places where the board differs.
void SetBoard(GameplayContext& gameplay, const Board& board);

}  // namespace game
