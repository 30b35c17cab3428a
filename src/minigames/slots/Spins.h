#pragma once

#include <array>
#include <cstdint>

/// What the slot machine is about to do.
namespace game {

class Contexts;
class SlotsContext;

/// For each line the row in which it crosses each reel, from the top.
inline constexpr std::array<std::array<int, 3>, 9> LinesInWheels = {
    {{1, 1, 1}, {3, 3, 3}, {2, 2, 2}, {1, 2, 3}, {3, 2, 1}, {1, 2, 1}, {2, 3, 2}, {2, 1, 2}, {3, 2, 3}}};

/// From when it is paid until the last reel stands still.
bool IsSpinInProgress(SlotsContext& slots);
/// The machine owes the player spins that cost nothing.
bool HasAnyFreeSpins(SlotsContext& slots);
/// It goes on by itself, also when it gives free spins.
bool IsAutoSpins(SlotsContext& slots);

/// A tap plays once, or stops the reels; who holds the button lets the machine go on by itself.
void PressSpin(SlotsContext& slots);
void ReleaseSpin(SlotsContext& slots);

/// Another spin of the run is over.
void CountSpin(SlotsContext& slots);
/// Free spins go on when the player wants; a run that costs something is over.
void PauseSpins(SlotsContext& slots);
/// They are played with the stake of the spin that has won them.
void WinFreeSpins(Contexts& contexts, std::int64_t bet, int lines);
/// The server says how many are left.
void OweFreeSpins(Contexts& contexts, int amount);

}  // namespace game
