#pragma once

#include <string>
#include <vector>

#include "minigames/BetCellType.h"
#include "minigames/FieldColor.h"
#include "minigames/RouletteCellType.h"

/// The cloth: a zero, the numbers 1 to 12 and the fields around them. Where a chip can lie, a mask has a bit for each
/// field that it touches; edges and corners have one of their own besides.
namespace game {

/// With those that lie in a field around the numbers, each once.
std::vector<RouletteCellType> FieldsUnder(int mask);
/// The numbers on which such a bet wins.
std::vector<int> NumbersOf(int mask);
BetCellType BetTypeOf(int mask);
FieldColor ColorOf(int number);
/// Where the number lies on the wheel, in degrees.
float AngleOf(int number);

}  // namespace game
