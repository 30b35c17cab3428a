#pragma once

#include "backend/records/BlackjackGameStateData.h"

/// What the cards do, in the games chest and in the Card Room. The player's coins move with them.
namespace game::practice {

struct Call;

void Deal(Call& call, BlackjackGameStateData& state, std::int64_t bet);
void Hit(Call& call, BlackjackGameStateData& state);
void Stand(Call& call, BlackjackGameStateData& state);

}  // namespace game::practice
