#pragma once

#include "backend/records/BoardState.h"
#include "contexts/Gameplay.h"

namespace game {

/// The checkers of all 28 places: the player's positive, the opponent's negative.
BoardState GetBoardState(GameplayContext& gameplay);

}  // namespace game
