#pragma once

#include <cstdint>

/// What a spin of the slot machine costs: the bet on a line, as many times as there are lines. While the machine plays
/// by itself neither can be changed.
namespace game {

class SlotsContext;

inline constexpr int LinesInMachine = 9;

/// Keeps both within the purse. Lines that it no longer reaches for come back only by hand.
void FitBets(SlotsContext& slots);
/// 0 until the configuration has come.
std::int64_t TotalBet(SlotsContext& slots);

/// By a step up, 1, or down, -1.
bool CanStepBet(SlotsContext& slots, int direction);
void StepBet(SlotsContext& slots, int direction);
bool CanStepLines(SlotsContext& slots, int direction);
void StepLines(SlotsContext& slots, int direction);

/// As many lines as the purse reaches for, and the highest bet on them.
bool CanSetMaxBet(SlotsContext& slots);
void SetMaxBet(SlotsContext& slots);

}  // namespace game
