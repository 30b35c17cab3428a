#pragma once

#include "backend/DoubleState.h"

/// What the player does with the doubling cube.
namespace game {

class Contexts;

/// Offers the opponent to double the stake. It takes the place of the player's turn.
void OfferDouble(Contexts& contexts);
/// Answers the opponent's offer; without one nothing happens.
void AnswerDouble(Contexts& contexts, DoubleState answer);

}  // namespace game
