#pragma once

#include <cstdint>

#include "contexts/Roulette.h"

/// The chips on the cloth. One that is being laid or changed is open; once it is set, it counts.
namespace game {

class Contexts;

/// What may be bet, if so many coins of the purse lie on the cloth already.
BetPropsComponent CalculateBetProps(const RouletteConfigComponent& config, std::int64_t coins, std::int64_t reserved);

RouletteEntity* OpenBet(RouletteContext& roulette);
/// All that was set.
std::int64_t TotalBet(RouletteContext& roulette);

/// Opens the bet there, or lays a new one.
void TouchSpot(Contexts& contexts, int mask);
/// Up or down by a step.
void ChangeBet(RouletteContext& roulette, int direction);
/// The first chip after a spin clears away those of that spin.
void SetBet(RouletteContext& roulette);
/// It is again what it was.
void CancelBet(RouletteContext& roulette);
void RemoveBet(RouletteContext& roulette);
void ClearTable(RouletteContext& roulette);
void Spin(Contexts& contexts);

}  // namespace game
